// @vitest-environment node
import { afterEach, describe, expect, test, vi } from 'vitest'
import { Sandbox } from './sandbox.ts'
import { failingSender } from './senders.ts'
import { md5 } from './sessions.ts'
import type { Row } from './store.ts'

const sandbox = new Sandbox({ today: '2026-03-18' })
const store = sandbox.store(1)

function signIn(name: string) {
  const { body } = sandbox.sessions.login({ username: `${name}@musterwerk.example`, passwordHash: md5('demo') })
  const headers = { authorization: `bearer ${(body as { token: string }).token}`, 'x-tarnwell-mandant': '1' }
  const send = (path: string, options: RequestInit = {}) =>
    sandbox.fetch(new Request(`http://x${path}`, { ...options, headers }))
  const ask = async (query: string, variables = {}) => {
    const answer = await send('/graphql', { method: 'POST', body: JSON.stringify({ query, variables }) })
    const { data, errors } = (await answer.json()) as { data: any; errors?: { extensions: { code: string } }[] }
    return errors ? { refused: errors[0]!.extensions.code } : Object.values<any>(data)[0]
  }
  return { send, ask }
}
const { ask, send } = signIn('demo')
const colleague = signIn('kollegin')

afterEach(() => void vi.useRealTimers())

describe('an offer', () => {
  const convert = (codes: unknown[], target: string) =>
    ask(
      `mutation m($request: ErpObjectConversionRequest!) { convertBzObject(request: $request) {
        code errors { data } bzObject { ... on Auftrag { code wert bruttowert positionen { originalCode } } } } }`,
      { request: { sourceBzObjectType: 'ANGEBOT', sourceBzObjectCodes: codes, targetBzObjectType: target } },
    )

  test('becomes an order with the same sums and is closed', async () => {
    const offer = store.all('offer').find(({ abgeschlossen, abgelehnt }) => !abgeschlossen && !abgelehnt)!
    const { bzObject, errors } = await convert([offer.code], 'AUFTRAG')
    expect(errors).toEqual([])
    expect(bzObject).toMatchObject({ wert: offer.wert, bruttowert: offer.bruttowert })
    expect(bzObject.positionen.map(({ originalCode }: Row) => originalCode)).toEqual(
      (offer.positionen as Row[]).map(({ code }) => code),
    )
    expect(store.get('offer', offer.code)!.abgeschlossen).toBe(true)
  })

  test('cannot be combined with an offer of another company', async () => {
    const [first, ...others] = store.all('offer')
    const other = others.find((row) => row.hauptadresseCompanyCode !== first!.hauptadresseCompanyCode)!
    const orders = store.all('contract').length
    const { code, errors } = await convert([first!.code, other.code], 'AUFTRAG')
    expect([code, errors[0].data]).toEqual([null, expect.stringContaining('verschiedenen Firmen')])
    expect(store.all('contract')).toHaveLength(orders)
  })
})

test('a history contains changes and comments, and mentioned users are notified once', async () => {
  await ask('mutation { upsertAufgabe(input: { code: 5, titel: "Anders" }) { code } }')
  const comment = 'codeOrId: $id, objectType: $type, comment: $text'
  const write = (name: string, id: unknown, text: string, who = ask) =>
    who(
      `mutation m($id: String!, $type: ObjectType!, $text: String!) { ${name}(${comment}) { ... on CommentEvent { id } } }`,
      { id: String(id), type: 'AUFGABE', text },
    )
  const told = () => store.pointing('notification', 'ownerUserCode', 2).length
  const before = told()
  const { id } = await write('addComment', 5, 'Bitte ansehen, @(Anna Berg)[user:2]!')
  await write('editComment', id, 'Bitte bald ansehen, @(Anna Berg)[user:2]!')
  expect(told()).toBe(before + 1)
  expect(await write('editComment', id, 'Nein.', colleague.ask)).toEqual({ refused: 'USER_RIGHTS' })
  const { data } = await ask(`{ getEvents(objectType: AUFGABE, objectId: "5") { data {
    __typename ... on ChangeEvent { changes { propertyName newValue } } ... on CommentEvent { text } } } }`)
  expect(data).toEqual([
    { __typename: 'CommentEvent', text: 'Bitte bald ansehen, @(Anna Berg)[user:2]!' },
    { __typename: 'ChangeEvent', changes: [{ propertyName: 'Titel', newValue: 'Anders' }] },
    { __typename: 'CreateEvent' },
  ])
})

test('the history of a duplicate begins with the user who has made it', async () => {
  const request = { sourceEntityType: 'TASK', sourceEntityCode: 5, textSuffix: '(Kopie)' }
  const start = new Date().toISOString()
  const { duplicatedObjectCode: code } = await colleague.ask(
    'mutation m($request: DuplicateRequest!) { duplicateEntity(request: $request) { duplicatedObjectCode } }',
    { request },
  )
  const { data } = await ask(`{ getEvents(objectType: AUFGABE, objectId: "${code}") { data {
    ... on CreateEvent { creationDate user { code } } } } }`)
  expect(data).toEqual([{ creationDate: expect.any(String), user: { code: 2 } }])
  expect(data[0].creationDate >= start).toBe(true)
})

test('an access group gets main projects with all their sub-projects', async () => {
  const save = (projects: string) =>
    ask(`mutation { upsertProjectAccessGroup(input: { code: 2 }, relations: { projects: ${projects} }) { code } }`)
  const members = () =>
    store
      .all('project')
      .filter(({ projectAccessGroups }) => (projectAccessGroups as Row[]).some(({ code }) => code === 2))
      .map(({ code }) => code)
  await save('{ unsetAll: true }')
  expect(members()).toEqual([])
  await save('{ add: [4], remove: [] }')
  expect(members()).toEqual([4, 5])
  await save('{ setAll: true }')
  expect(members()).toHaveLength(store.all('project').length)
})

test('stores relations that are not lists of records', async () => {
  const ticket = store.all('ticket')[0]!
  const marks = await ask(
    `mutation m($id: Value) { upsertTicket(input: { iD: $id }, relations: { checklistMarks: { check: [73], uncheck: [70, 71] } }) { checklist { lookupCode } } }`,
    { id: ticket.iD },
  )
  expect(marks.checklist).toEqual([{ lookupCode: 73 }])
  const topic = (set: number) =>
    ask(
      `mutation { upsertNotiz(input: { code: 3 }, relations: { topic: { set: ${set} } }) { themenZuordnungen { code } } }`,
    )
  expect([await topic(2), await topic(0)]).toEqual([{ themenZuordnungen: [{ code: 2 }] }, { themenZuordnungen: [] }])
  const ids = ['a.txt', 'b.txt'].map((name) => sandbox.files.text(name, 'text/plain', name))
  const files = ids.map((id, index) => `{ tempFileId: "${id}", targetfileName: "${index}.txt", bodyHtml: " " }`)
  const document =
    await ask(`mutation { upsertDokument(input: { notiz: "Zwei Dateien" }, relations: { fileContents: [${files}] }) {
    fileInfos { fileEntityFilename } childDocuments { fileInfos { fileEntityFilename } } } }`)
  expect(document).toEqual({
    fileInfos: { fileEntityFilename: '0.txt' },
    childDocuments: [{ fileInfos: { fileEntityFilename: '1.txt' } }],
  })
})

describe('an e-mail', () => {
  const state = async (senderMailAddress: string) => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    const { createdMail } = await ask(
      `mutation m($from: String) { startJobSaveSendMail(jobAction: SAVE_AND_SEND, mail: { to: "a@b.example" }, senderMailAddress: $from) { createdMail { code } } }`,
      { from: senderMailAddress },
    )
    vi.runAllTimers()
    const { art, saveSendMailJob } = store.get('eMail', createdMail.code)!
    return [art, (saveSendMailJob as Row | null)?.jobState]
  }
  test('is sent, or returns the reason for the failure', async () => {
    expect(await state('demo@musterwerk.example')).toEqual(['AUSGEHEND', undefined])
    expect(await state(failingSender)).toEqual([undefined, 'COMPLETED_WITH_ERROR'])
  })

  test('is filled from a template, and text marks without a value are removed', async () => {
    for (const template of store.all('eMailTemplate')) {
      const { body, subject } = await ask(
        `query q($id: ID) { getProcessedMailTemplateV2(templateId: $id, textFieldProjectCode: 1) { body subject } }`,
        { id: template.id },
      )
      expect(`${subject} ${body}`).not.toMatch(/textmarke|undefined|null/)
    }
  })

  test('in a mailbox can only be filed once', async () => {
    const { id } = store.all('mailboxContent').find(({ assignStatus }) => assignStatus === 'NOT_YET_ASSIGNED')!
    const assign = `mutation m($id: String!) { assignMail(mailboxId: "einkauf", mailFolderId: "inbox", mailId: $id, sdObjMemberCode: 3, sdObjType: KUNDE) { assignStatus convertedMail { sdObjMemberCode } } }`
    expect(await ask(assign, { id })).toEqual({
      assignStatus: 'ALREADY_ASSIGNED',
      convertedMail: { sdObjMemberCode: 3 },
    })
    expect(await colleague.ask(assign, { id })).toEqual({ refused: 'ALREADY_ASSIGNED' })
  })
})

describe('files', () => {
  test.each([
    ['a.pdf', '%PDF-'],
    ['a.png', '\x89PNG'],
    ['a.jpg', '\xff\xd8\xff'],
    ['a.docx', 'PK\x03\x04'],
    ['a.eml', 'From: '],
    ['a.txt', 'a'],
  ])('the content of %s matches its file type', (name, start) => {
    const { bytes } = sandbox.files.get(`sample-1-${name}`)!
    expect(Buffer.from(bytes).toString('latin1').startsWith(start)).toBe(true)
  })

  test('an edited file replaces the old one, and a missing file returns an error', async () => {
    const document = store.all('document').find(({ dateiPfad }) => String(dateiPfad).endsWith('.pdf'))!
    const temporary = sandbox.files.text('neu.pdf', 'application/pdf', 'corrected')
    const put = (code: unknown) =>
      send(`/api/file/updatefile?fileType=Dokument&code=${code}&sourceTempFileId=${temporary}`, { method: 'PUT' })
    expect((await put(document.code)).status).toBe(200)
    const address = new URL(String((document.fileInfos as Row).downloadUrl), 'http://x')
    expect(await (await send(address.pathname + address.search)).text()).toBe('corrected')
    const gone = store.all('document').find(({ notiz }) => notiz === 'Gelöschte Datei')!
    expect((await put(gone.code)).status).toBe(404)
  })
})

describe('lists', () => {
  test('find records without a company, contact or project', async () => {
    const filter = JSON.stringify([{ sDObjMemberCode: { $eq: null } }])
    const { data } = await ask('query q($filter: String) { getNotizen(filter: $filter) { data { code } } }', { filter })
    expect(data).toEqual([{ code: 13 }])
  })

  test('of incoming invoices change with a payment', async () => {
    const invoice = store.all('inboundInvoice').find(({ paid, rBetrag }) => !paid && Number(rBetrag) > 0)!
    sandbox.controls.put('inboundInvoice', { code: invoice.code, bezahltSumme: invoice.rBetrag })
    expect(store.get('reViewModel', invoice.code)).toMatchObject({ paymentStatus: 'PAYED', valueNotPayed: 0 })
  })

  test('return exact sums', async () => {
    const groupKeyFields = [{ field: 'wert', alias: 'value', aggregations: ['SUM'], dontAggregate: true }]
    const { data } = await ask('query g($query: GroupQuery!) { groupBy(query: $query) { data { data { value } } } }', {
      query: { entityType: 'RECHNUNG', groupKeyFields },
    })
    const cents = store.all('invoice').reduce((sum, { wert }) => sum + Math.round(Number(wert) * 100), 0)
    expect(data[0].data[0].value).toBe(String(cents / 100))
  })
})

describe('a working day', () => {
  test('does not include the break of a night shift that began on the day before', async () => {
    const stamps = ['CHECK_IN 17T22', 'PAUSE_BEGINN 18T01', 'PAUSE_ENDE 18T02', 'CHECK_OUT 18T05', 'CHECK_IN 18T21']
    let presence: Row = {}
    for (const [type, at] of stamps.map((stamp) => stamp.split(' '))) {
      const answer = await ask(
        `mutation m($at: DateTimeEx) { setUserPresenceTimestamp(timestampType: ${type}, timestampDate: $at, userCode: 8) {
          ok userPresence { workTimeInfo { breakTime } }
        } }`,
        { at: `2026-03-${at}:00:00Z` },
      )
      expect(answer.ok).toBe(true)
      presence = answer.userPresence
    }
    expect(presence).toEqual({ workTimeInfo: { breakTime: 0 } })
  })

  test('accepts stamps only in a valid order and appears on the time card', async () => {
    const stamp = async (type: string, at: string) =>
      (
        await ask(
          `mutation m($at: DateTimeEx) { setUserPresenceTimestamp(timestampType: ${type}, timestampDate: $at, userCode: 7) { ok } }`,
          { at: `2026-03-18T${at}:00Z` },
        )
      ).ok
    expect([
      await stamp('CHECK_OUT', '07:00'),
      await stamp('CHECK_IN', '07:00'),
      await stamp('CHECK_IN', '07:01'),
      await stamp('PAUSE_BEGINN', '06:00'),
      await stamp('PAUSE_BEGINN', '11:00'),
      await stamp('PAUSE_ENDE', '11:30'),
    ]).toEqual([false, true, false, false, true, true])
    const [{ workTimeInfo }] = await ask('{ getUserPresence(benutzerCodes: [7]) { workTimeInfo { breakTime } } }')
    expect(workTimeInfo).toEqual({ breakTime: 30 })

    const { tage, zeitkontoVormonatsEnde, zeitkontoMonatsEnde } = await ask(
      `{ getZeitkarte(benutzerCode: 7, datum: "2026-03-15T12:00:00Z") {
        zeitkontoVormonatsEnde zeitkontoMonatsEnde tage { datum differenzMinuten anwesenheiten { items { art } } }
      } }`,
    )
    const [presence] = tage.find(({ datum }: Row) => String(datum).startsWith('2026-03-18')).anwesenheiten
    expect(presence.items.map(({ art }: Row) => art)).toEqual(['MANUELL', 'PAUSENBEGINN', 'PAUSENENDE'])
    const balance = tage.reduce((sum: number, { differenzMinuten }: Row) => sum + Number(differenzMinuten), 0)
    expect(zeitkontoVormonatsEnde + balance).toBe(zeitkontoMonatsEnde)
  })

  test('can begin while a break of an earlier day is open, but not between its beginning and its end', async () => {
    const stamp = async (type: string, at: string) =>
      (
        await ask(
          `mutation m($at: DateTimeEx) { setUserPresenceTimestamp(timestampType: ${type}, timestampDate: $at, userCode: 7) { ok } }`,
          { at },
        )
      ).ok
    expect([
      await stamp('CHECK_IN', '2026-03-23T07:00:00Z'),
      await stamp('PAUSE_BEGINN', '2026-03-23T11:00:00Z'),
      await stamp('CHECK_IN', '2026-03-24T07:00:00Z'),
      await stamp('PAUSE_BEGINN', '2026-03-24T11:00:00Z'),
      await stamp('PAUSE_ENDE', '2026-03-26T07:00:00Z'),
      await stamp('CHECK_IN', '2026-03-25T07:00:00Z'),
    ]).toEqual([true, true, true, true, true, false])
  })

  test('does not count a running break as work', async () => {
    vi.useFakeTimers({ now: Date.parse('2026-03-18T12:00Z'), toFake: ['Date'] })
    const { tage } = await ask(
      '{ getZeitkarte(benutzerCode: 2, datum: "2026-03-15T12:00:00Z") { tage { datum istNettoMinuten pauseAnzahlMinuten } } }',
    )
    const today = tage.find(({ datum }: Row) => String(datum).startsWith('2026-03-18'))
    expect(today).toMatchObject({ istNettoMinuten: 6, pauseAnzahlMinuten: 420 })
  })

  test('contains hours with their order and ticket', async () => {
    const hours = await ask(
      `mutation m($input: InputZeiterfassung!) { upsertZeiterfassung(input: $input) { auftrag { code } ticket { nummer } } }`,
      { input: { benutzerCode: 1, datum: '2026-03-18', anzahl: 1, bZObjMemberCode: 5, ticketNumber: 1010 } },
    )
    expect(hours).toEqual({ auftrag: { code: 5 }, ticket: { nummer: 1010 } })
  })

  test('is returned even if it has no entries', async () => {
    const days = await ask(
      '{ getTimeTrackingOverview(from: "2025-12-24", to: "2025-12-27", userCode: 3) { date targetTime publicHolidayItems { name } } }',
    )
    expect(days.map(({ targetTime }: Row) => targetTime)).toEqual([480, 0, 0, 0])
    expect(days[1].publicHolidayItems).toEqual([{ name: '1. Weihnachtstag' }])
  })
})

test('every attendee has a copy of the appointment that stays in sync', async () => {
  const save = async (input: object, add: number[], remove: number[] = []) =>
    await ask(
      `mutation m($input: InputTermin!, $relations: InputTerminRelation) { upsertTermin(input: $input, relations: $relations) { code teilnehmer { code benutzerCode } } }`,
      { input, relations: { teilnehmer: { add: add.map((benutzerCode) => ({ benutzerCode })), remove } } },
    )
  const { code, teilnehmer } = await save(
    { titel: 'Planung', datumVon: '2026-01-20T08:00:00Z', benutzerCode: 1 },
    [1, 4, 5, 901],
  )
  const copies = () =>
    store.pointing('appointment', 'parentCode', code).map(({ benutzerCode, titel }) => `${benutzerCode} ${titel}`)
  expect(copies()).toEqual(['4 Planung', '5 Planung', '901 Planung'])
  const left = teilnehmer.find(({ benutzerCode }: Row) => benutzerCode === 5).code
  await save({ code, titel: 'Abnahme' }, [], [left])
  expect(copies()).toEqual(['4 Abnahme', '901 Abnahme'])
  const [copy] = store.pointing('appointment', 'parentCode', code)
  await save({ code: copy!.code, titel: 'Verschoben' }, [])
  expect(copies()).toEqual(['4 Verschoben', '901 Verschoben'])
  expect(store.get('appointment', code)).toMatchObject({ titel: 'Verschoben', benutzerCode: 1 })

  const request = { sourceEntityType: 'APPOINTMENT', sourceEntityCode: copy!.code, textSuffix: '(Kopie)' }
  const { duplicatedObjectCode: again } = await ask(
    'mutation m($request: DuplicateRequest!) { duplicateEntity(request: $request) { duplicatedObjectCode } }',
    { request },
  )
  expect(store.pointing('appointment', 'parentCode', again)).toHaveLength(2)
  await ask(`mutation { deleteEntity(objectType: TERMIN, keys: ["${copy!.code}"]) { deletedRecords } }`)
  expect([store.get('appointment', code), copies()]).toEqual([null, []])
})
