// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { newHead } from './documentHead.ts'
import { type DocumentType, documentKinds } from './erp.ts'
import { definitionOf } from './model.ts'
import { Sandbox } from './sandbox.ts'
import { md5 } from './sessions.ts'
import type { Row } from './store.ts'

const sandbox = new Sandbox({ today: '2026-03-18' })
const store = sandbox.store(1)
const { body } = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
const headers = { authorization: `bearer ${(body as { token: string }).token}`, 'x-tarnwell-mandant': '1' }

test('a new offer contains the terms and texts that are usual for the customer', () => {
  const context = { sandbox, tenant: 1, store, user: store.get('user', 1)! }
  const head = newHead('offer', { sdObjType: 'KUNDE', sdObjMemberCode: 1 }, context)
  expect(head).toMatchObject({ skonto: 2, skontofrist: 14, zahlungsfrist: 30 })
  expect(head.rtfSchlusstext).toContain('<b>30 Tage</b> gebunden')
})

/** Creates a draft on the server and returns a function that runs operations on it. */
async function draft(type: string, subject: string) {
  const { fragmentName } = definitionOf(documentKinds[type]!).remote
  const answered = `id data { ... on ${fragmentName} { code nummer notiz bruttowert hauptadresseText
    projekt { code } waehrung { name } erpAnhaenge { dateiname }
    positionen { code index nummer positionsArt langtext anzahl einzelpreis gesamtpreis mwst } } }`
  const ask = async (operation: string): Promise<Row & { positionen: Row[] }> => {
    const query = `mutation { ${operation} { ${answered} } }`
    const request = new Request('http://x/graphql', { method: 'POST', headers, body: JSON.stringify({ query }) })
    const { data, errors } = (await (await sandbox.fetch(request)).json()) as { data: any; errors?: Row[] }
    if (errors) throw Object.assign(new Error(String(errors[0]!.message)), errors[0]!.extensions)
    const [result] = Object.values<any>(data)
    return { shadow: result.id, ...result.data }
  }
  const { shadow } = await ask(`createShadowBzObject(type: ${type}, ${subject})`)
  return (operation: string, args = '') => ask(`${operation}(id: "${shadow}"${args && `, ${args}`})`)
}
const add = 'modifyShadowBzObjectAddPosition'
const edit = 'modifyShadowBzObjectModifyPosition'
const article = (code: number) => `positionsArt: STANDARD, artikelCode: ${code}`
const customer = 'sdObjType: KUNDE, sdObjMemberCode: 1'

const heads: Record<DocumentType, string> = {
  KALKULATION: 'kalkulation',
  ANGEBOT: 'angebot',
  AUFTRAG: 'auftrag',
  LIEFERSCHEIN: 'lieferschein',
  RECHNUNG: 'rechnung',
  BEDARFSANFORDERUNG: 'bedarf',
  BESTELLUNG: 'bestellung',
  EINGANGSLIEFERSCHEIN: 'eingangslieferschein',
}

test.each(Object.entries(heads))('a new %s is calculated, stored and numbered', async (type, head) => {
  const buys = /BEDARF|BESTELLUNG|EINGANG/.test(type)
  const on = await draft(type, buys ? 'sdObjType: LIEFERANT, sdObjMemberCode: 1' : customer)
  await on('modifyShadowBzObject', `${head}: { notiz: "Rollenbahn" }`)
  const { positionen } = await on(add, article(1))
  const line = positionen[0]!
  expect(line.einzelpreis).toBeGreaterThan(0)
  const { bruttowert } = await on(edit, `position: { code: ${line.code}, anzahl: 3, einzelpreis: 0.0375, rabatt: 10 }`)
  expect(bruttowert).toBe(0.12)
  const saved = await on('persistShadowBzObject', 'removeShadowBzObject: false')
  expect(saved.nummer).toBeGreaterThan(0)
  await on('persistShadowBzObject')
  await expect(on(add, article(1))).rejects.toMatchObject({ code: 'SHADOW_NOT_FOUND' })
  expect(store.get(documentKinds[type]!, saved.code)).toMatchObject({ notiz: 'Rollenbahn', bruttowert: 0.12 })
})

test("a new document for a project belongs to the project's customer", async () => {
  const on = await draft('ANGEBOT', 'sdObjType: PROJEKT, sdObjMemberCode: 1')
  const head = await on('modifyShadowBzObject', 'angebot: { waehrungCode: 3 }')
  const firm = store.get('customer', store.get('project', 1)!.kundenCode)!.firma1
  expect(head).toMatchObject({ projekt: { code: 1 }, waehrung: { name: 'USD' } })
  expect(head.hauptadresseText).toContain(firm)
})

describe('positions', () => {
  const shown = ({ positionen }: { positionen: Row[] }) =>
    positionen.map(({ nummer, gesamtpreis }) => [nummer, gesamtpreis])

  test('are numbered and added up under their titles', async () => {
    const on = await draft('ANGEBOT', customer)
    for (const kind of [
      'TITEL',
      'STANDARD',
      'STANDARD',
      'TITELSUMME',
      'TITEL',
      'STANDARD',
      'TEXTZEILE',
      'ZWISCHENSUMME',
    ])
      await on(add, `positionsArt: ${kind}, defaultText: "Text"`)
    let { positionen } = await on('modifyShadowBzObject')
    for (const [index, { code, positionsArt }] of positionen.entries())
      if (positionsArt === 'STANDARD') await on(edit, `position: { code: ${code}, einzelpreis: ${index} }`)
    await on(edit, `position: { code: ${positionen[2]!.code}, stattGPreis: "inklusive" }`)
    expect(shown(await on('modifyShadowBzObject'))).toEqual([
      ['1', null],
      ['1.1', 1],
      ['1.2', 0],
      ['', 1],
      ['2', null],
      ['2.1', 5],
      ['', null],
      ['', 6],
    ])
    ;({ positionen } = await on(
      'modifyShadowBzObjectMovePosition',
      `positionCode: ${positionen[5]!.code}, newIndex: 1`,
    ))
    expect(shown({ positionen }).slice(0, 5)).toEqual([
      ['1', null],
      ['1.1', 5],
      ['1.2', 1],
      ['1.3', 0],
      ['', 6],
    ])
  })

  test('after the parts of a bill of materials with a title do not belong to it', async () => {
    const on = await draft('ANGEBOT', customer)
    await on(add, `positionsArt: STUECKLISTE, artikelCode: 46, bomStyle: BOM_STYLE_1`)
    const { positionen } = await on(add, article(2))
    expect(positionen.map(({ nummer }) => nummer)).toEqual(['1', '1.1', '1.2', '1.3', '2'])
  })

  test('of a bill of materials are priced, moved and removed together', async () => {
    const on = await draft('ANGEBOT', customer)
    await on(add, article(1))
    await on(add, `positionsArt: STUECKLISTE, artikelCode: 46, bomStyle: BOM_STYLE_6`)
    let { positionen } = await on(add, article(2))
    const [, whole, part] = positionen
    expect(positionen.map(({ nummer }) => nummer)).toEqual(['1', '2', '2.1', '2.2', '2.3', '3'])
    const priceOfParts = positionen
      .slice(2, 5)
      .reduce((sum, row) => sum + Number(row.einzelpreis) * Number(row.anzahl), 0)
    expect(whole!.einzelpreis).toBeCloseTo(priceOfParts, 2)
    ;({ positionen } = await on(edit, `position: { code: ${whole!.code}, anzahl: 2 }`))
    expect(positionen.map(({ anzahl }) => anzahl)).toEqual([1, 2, 2, 4, 6, 1])
    const price = Number(positionen[1]!.einzelpreis)
    ;({ positionen } = await on(
      edit,
      `position: { code: ${part!.code}, einzelpreis: ${Number(part!.einzelpreis) + 10} }`,
    ))
    expect(positionen[1]!.einzelpreis).toBeCloseTo(price + 10, 2)
    ;({ positionen } = await on('modifyShadowBzObjectMovePosition', `positionCode: ${whole!.code}, newIndex: 6`))
    expect(positionen.map(({ nummer }) => nummer)).toEqual(['1', '2', '3', '3.1', '3.2', '3.3'])
    ;({ positionen } = await on(
      'modifyShadowBzObjectRemovePosition',
      `positionCode: ${whole!.code}, positionCodes: []`,
    ))
    expect(positionen).toHaveLength(2)
  })

  test('are not duplicated when a request is repeated after a lost answer', async () => {
    const on = await draft('ANGEBOT', customer)
    await on(add, `${article(1)}, altId: "a"`)
    expect((await on(add, `${article(1)}, altId: "a"`)).positionen).toHaveLength(1)
  })

  test('keep their prices when the price group changes, unless new prices are requested', async () => {
    const on = await draft('ANGEBOT', customer)
    await on('modifyShadowBzObject', 'angebot: { preisgruppe: 1 }')
    const price = store.get('article', 1)!.euroNettopreis
    const priceAfter = async (args: string) => (await on('modifyShadowBzObject', args)).positionen[0]!.einzelpreis
    await on(add, article(1))
    expect(await priceAfter('angebot: { preisgruppe: 2 }')).toBe(price)
    const repriced = 'promptResult: [{ type: BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE, result: YES }]'
    expect(await priceAfter(`angebot: { preisgruppe: 2 }, ${repriced}`)).toBeCloseTo(Number(price) * 0.85, 1)
  })
})

test('refuses a duplicate or too large number and changes nothing', async () => {
  const on = await draft('ANGEBOT', customer)
  const number = (nummer: unknown) => on('modifyShadowBzObject', `angebot: { nummer: ${nummer}, notiz: "x" }`)
  await expect(number(store.all('offer')[0]!.nummer)).rejects.toMatchObject({ code: 'BzObject_NumberAlreadyExist' })
  await expect(number(2147483648)).rejects.toMatchObject({ data: { info: { Property: 'nummer' } } })
  expect((await on('modifyShadowBzObject')).notiz).toBeNull()
})

test('refuses to store a document that another user has locked', async () => {
  const on = await draft('ANGEBOT', 'bzObjMemberCode: 7')
  await on('modifyShadowBzObject', 'angebot: { notiz: "Meins" }')
  sandbox.controls.lock('ANGEBOT', '7')
  await expect(on('persistShadowBzObject')).rejects.toMatchObject({ code: 'LOCKED' })
  expect(store.get('offer', 7)!.notiz).not.toBe('Meins')
})

describe('an incoming invoice', () => {
  const answered = `id data { code rBetrag rMwst paid supplier: lieferant { code } bankverbindung { code }
    buchungen { code valueNet mwst mwstBetrag anteilDM konto { nummer } } }`
  const ask = async (operation: string, selection = answered) => {
    const query = `mutation { ${operation} { ${selection} } }`
    const request = new Request('http://x/graphql', { method: 'POST', headers, body: JSON.stringify({ query }) })
    const { data, errors } = (await (await sandbox.fetch(request)).json()) as { data: any; errors?: Row[] }
    if (errors) throw new Error(String(errors[0]!.message))
    return Object.values<any>(data)[0]
  }

  test('has the sum of its bookings as its total, and net, tax and gross amounts are consistent', async () => {
    const { id } = await ask('createShadowRe(sdObjMemberCode: 1)')
    const on = (operation: string, args = '') => ask(`${operation}(id: "${id}"${args && `, ${args}`})`)
    const line = (await on('modifyShadowReAddBuchung')).data.buchungen[0]
    const edit = (values: string) => on('modifyShadowREModifyLine', `line: { code: ${line.code}, ${values} }`)
    await edit('sachkontoCode: 0, anteilDM: 119')
    // The account is chosen after the amount.
    expect((await edit('sachkontoCode: 4, anteilDM: 119')).data.buchungen).toMatchObject([{ valueNet: 100, mwst: 19 }])
    expect((await edit('anteilDM: 238')).data).toMatchObject({
      rBetrag: 238,
      rMwst: 38,
      buchungen: [{ valueNet: 200, mwst: 19, konto: { nummer: 3400 } }],
    })
    const { data } = await on('persistShadowRe')
    expect(store.get('reViewModel', data.code)).toMatchObject({ amountGross: 238, paymentStatus: 'OPEN' })

    const pay = (payments: string) =>
      ask(
        `upsertIncomingInvoiceLedger(input: { code: ${data.code} }, relations: { payments: ${payments} })`,
        'paid remainingAmount payments { code }',
      )
    const { payments, remainingAmount } = await pay('{ add: [{ summe: 38, sachkontoCode: 6 }, { summe: 200 }] }')
    expect([payments.length, remainingAmount]).toEqual([2, 0])
    expect(await pay(`{ delete: [${payments[0].code}] }`)).toMatchObject({ paid: false, remainingAmount: 38 })
  })

  test('keeps the order of its bookings', async () => {
    const { id } = await ask('createShadowRe(sdObjMemberCode: 1)')
    const add = async () => (await ask(`modifyShadowReAddBuchung(id: "${id}")`)).data.buchungen.at(-1).code
    const [first, second, third] = [await add(), await add(), await add()]
    await ask(`modifyShadowBzObjectMovePosition(id: "${id}", positionCode: ${third}, newIndex: 0)`, 'id')
    const { data } = await ask(`persistShadowRe(id: "${id}")`)
    expect(data.buchungen.map(({ code }: Row) => code)).toEqual([third, first, second])
  })

  test('in another currency is stored in euros at the current rate', async () => {
    const { id } = await ask('createShadowRe(sdObjMemberCode: 1)')
    await ask(`modifyShadowRe(id: "${id}", invoiceData: { waehrungCode: 3 })`)
    const { code } = (await ask(`modifyShadowReAddBuchung(id: "${id}")`)).data.buchungen[0]
    await ask(`modifyShadowREModifyLine(id: "${id}", line: { code: ${code}, valueNet: 100, mwst: 19 })`)
    const { data } = await ask(`persistShadowRe(id: "${id}")`)
    expect(store.get('inboundInvoice', data.code)).toMatchObject({ rBetrag: 110.67, rBetragFremd: 119, kurs: 1.0753 })
  })

  test('takes its bookings from a delivery note', async () => {
    const delivery = store.all('inboundDeliveryNote')[0]!
    const { id } = await ask(`createShadowRe(sdObjMemberCode: ${delivery.hauptadresseCompanyCode})`)
    const { data } = await ask(
      `modifyShadowReAddBuchung(id: "${id}", fromDeliveryNotes: [${delivery.code}], recreate: true)`,
    )
    expect(data.rBetrag).toBe(delivery.bruttowert)
  })
})

test('prints the stored version of a document and refuses a missing one', async () => {
  const print = async (objectCode: number) => {
    const input = `{ bzObjType: ANGEBOT, reportCode: 1, objectCode: ${objectCode}, options: [{ optionId: 1, value: true }] }`
    const query = `{ createCrystalReport(input: ${input}) { displayName tempFileId } }`
    const request = new Request('http://x/graphql', { method: 'POST', headers, body: JSON.stringify({ query }) })
    return (await (await sandbox.fetch(request)).json()) as { data: any; errors?: Row[] }
  }
  const { tempFileId } = (await print(3)).data.createCrystalReport
  const printed = Buffer.from(sandbox.files.get(tempFileId)!.bytes).toString('latin1')
  expect(printed).toMatch(/^%PDF-/)
  expect(printed).toContain('Mit Rabattspalte')
  expect((await print(99_999)).errors).toMatchObject([{ extensions: { code: 'FILE_NOT_FOUND' } }])
})
