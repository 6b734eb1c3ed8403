// @vitest-environment node
import { createClient } from 'graphql-ws'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { Sandbox } from './sandbox.ts'
import { md5 } from './sessions.ts'

const sandbox = new Sandbox({ today: '2026-01-15' })
let server: Awaited<ReturnType<Sandbox['listen']>>
let session: { token: string; refreshToken: string }

const send = async (path: string, body: unknown, { method = 'POST', headers = {} } = {}) => {
  const response = await fetch(server.origin + path, { method, headers, body: JSON.stringify(body) })
  return { status: response.status, body: await response.json() }
}
const login = (username: string, more = {}) =>
  send('/api/Auth/login', { username, passwordHash: md5('demo'), application: 'tarnwell2.0', mfaCode: null, ...more })
const ask = async (query: string, variables = {}) => {
  const headers = { authorization: `bearer ${session.token}`, 'x-tarnwell-mandant': '1' }
  return (await send('/graphql', { query, variables }, { headers })).body
}
const customers = `query q($filter: String, $querySortBy: String, $querySortOrder: SortOrderStyle, $querySize: Int) {
  getKunden(filter: $filter, querySortBy: $querySortBy, querySortOrder: $querySortOrder, querySize: $querySize) {
    total data { code name ort } } }`
const count = async (root: string, filter: unknown) => {
  const query = `query q($filter: String) { ${root}(filter: $filter) { total } }`
  return (await ask(query, { filter: JSON.stringify(filter) })).data[root].total
}
const tick = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

beforeAll(async () => {
  server = await sandbox.listen()
  session = (await login('demo@musterwerk.example')).body
})
afterAll(() => server.close())

test('signs in, or returns the reason as a number', async () => {
  const refusals = [
    ['niemand@musterwerk.example', {}, 10],
    ['demo@musterwerk.example', { passwordHash: 'x' }, 11],
    ['ausgeschieden@musterwerk.example', {}, 12],
    ['app-code@musterwerk.example', { mfaCode: '000000' }, 14],
    ['app-code@musterwerk.example', {}, 15],
  ] as const
  for (const [user, more, type] of refusals) expect((await login(user, more)).body.type).toBe(type)
  expect((await login('app-code@musterwerk.example', { mfaCode: '123456' })).status).toBe(200)
})

test('a refresh token works only once, and an expired token returns 401', async () => {
  sandbox.controls.expireTokens()
  const headers = { authorization: `bearer ${session.token}` }
  expect((await send('/graphql', { query: '{ getLanguages { code } }' }, { headers })).status).toBe(401)
  const { refreshToken } = session
  session = (await send('/api/Auth/RefreshToken', { refreshToken }, { method: 'PUT' })).body
  expect((await send('/api/Auth/RefreshToken', { refreshToken }, { method: 'PUT' })).status).toBe(401)
  expect((await ask(customers)).data.getKunden.total).toBe(300)
})

describe('lists', () => {
  test('are filtered and sorted, and include every change', async () => {
    const variables = { filter: JSON.stringify([{ ort: { $eq: '%münchen%' } }]), querySortBy: 'name' }
    const names = async (querySortOrder: string) =>
      (await ask(customers, { ...variables, querySortOrder })).data.getKunden.data.map(
        ({ name }: { name: string }) => name,
      )
    const before = await names('ASCENDING')
    expect(before.length).toBeGreaterThan(1)
    expect(await names('DESCENDING')).toEqual([...before].reverse())
    sandbox.controls.put('customer', { code: 20, name: 'AAA erste', ort: 'München' })
    expect((await names('ASCENDING'))[0]).toBe('AAA erste')
    sandbox.controls.put('customer', { code: 20, ort: 'Trier' })
    expect(await names('ASCENDING')).not.toContain('AAA erste')
  })

  test.each([
    ['an unknown field', '{ getKunden { data { nam } } }'],
    ['an argument of the wrong type', '{ getKunden(querySize: "ten") { total } }'],
    ['an unknown object type', '{ getObjectLocks(objectTypes: [KUNDEN]) { application } }'],
    ['an invalid filter', '{ getKunden(filter: "[{") { total } }'],
    ['a filter on an unknown field', String.raw`{ getKunden(filter: "[{\"nam\":{\"$eq\":1}}]") { total } }`],
  ])('refuse %s', async (_, query) => {
    expect((await ask(query)).errors).toHaveLength(1)
  })

  test('can be filtered by relations, custom fields and numbers stored as texts', async () => {
    const { name } = sandbox.store(1).get('customer', 8)!
    const direct = [{ sDObjType: { $eq: 'KUNDE' } }, { sDObjMemberCode: { $eq: '8' } }]
    const byName = [{ 'geschaeftspartner.name': { $eq: name } }, { sDObjType: { $eq: 'KUNDE' } }]
    expect(await count('getAufgaben', byName)).toBe(await count('getAufgaben', direct))
    const closed = await count('getKunden', [{ erloschen: { $eq: '-1' } }])
    expect(closed + (await count('getKunden', [{ erloschen: { $eq: '0' } }]))).toBe(300)
    expect(await count('getKunden', [{ Feld1: { $eq: 'a-12' } }])).toBe(1)
  })

  test('are grouped with the number of records', async () => {
    const query =
      'query g($query: GroupQuery!) { groupBy(query: $query) { totalCount data { data { alias value aggregationType } } } }'
    const groupKeyFields = [
      { field: 'staat', alias: 'value', aggregations: ['COUNT'] },
      { field: 'privatkunde', alias: 'label' },
    ]
    const { groupBy } = (await ask(query, { query: { entityType: 'KUNDE', groupKeyFields } })).data
    const counts = groupBy.data.flatMap((row: any) => row.data).filter((cell: any) => cell.aggregationType === 'COUNT')
    expect(groupBy.totalCount).toBe(2)
    expect(counts.reduce((sum: number, cell: any) => sum + Number(cell.value), 0)).toBe(300)
  })
})

describe('writes', () => {
  const upsert = `mutation m($input: InputKunde!, $relations: InputKundeRelation, $drySave: Boolean) {
    upsertKunde(input: $input, relations: $relations, drySave: $drySave) {
      code nummer bankverbindungen { code iBAN kontoinhaber } kategorieZuordnungen { kategorieName } } }`

  test('store a record with its relations and give it a number', async () => {
    const relations = {
      bankAccounts: { addModify: [{ code: 0, iBAN: 'DE02120300000000202051', accountowner: 'Neu' }] },
      categoryMarks: { add: [{ categoryCode: 10 }] },
    }
    const { upsertKunde } = (await ask(upsert, { input: { name: 'Neu GmbH' }, relations })).data
    expect(upsertKunde).toMatchObject({
      nummer: 10301,
      bankverbindungen: [{ iBAN: 'DE02120300000000202051', kontoinhaber: 'Neu' }],
      kategorieZuordnungen: [{ kategorieName: 'Hannover 2026' }],
    })
    const bank = upsertKunde.bankverbindungen[0].code
    const changed = await ask(upsert, {
      input: { code: upsertKunde.code },
      relations: { bankAccounts: { remove: [bank] }, categoryMarks: { remove: [10] } },
    })
    expect(changed.data.upsertKunde).toMatchObject({ bankverbindungen: [], kategorieZuordnungen: [] })
  })

  test('refuse unknown fields, missing names, wrong types, deleted records and duplicate numbers, and a test run stores nothing', async () => {
    const { length } = sandbox.store(1).all('customer')
    const refused = async (input: object) => (await ask(upsert, { input })).errors[0]
    expect((await refused({ nam: 'x' })).message).toMatch(/not defined by type/)
    expect((await refused({ name: 5 })).extensions.code).toBe('INVALID_VALUE')
    expect((await refused({ ort: 'Trier' })).message).toBe('Kunde.Name is required.')
    expect((await refused({ code: 99_999, name: 'Halb' })).extensions.code).toBe('NOT_FOUND')
    expect((await refused({ code: 9, nummer: 10010 })).extensions.code).toBe('BzObject_NumberAlreadyExist')
    await ask(upsert, { input: { name: 'Trocken GmbH' }, drySave: true })
    expect(sandbox.store(1).all('customer')).toHaveLength(length)
  })

  test('give new records a free number and their creator', async () => {
    const create = () => ask('mutation { upsertKunde(input: { name: "Neu" }) { code nummer personErstkontakt } }')
    const [first, second] = [(await create()).data.upsertKunde, (await create()).data.upsertKunde]
    await ask(`mutation { deleteEntity(objectType: KUNDE, keys: ["${first.code}"]) { deletedRecords } }`)
    expect((await create()).data.upsertKunde).toMatchObject({ nummer: second.nummer + 1, personErstkontakt: 'DH' })
    const task = 'mutation { upsertAufgabe(input: { titel: "Neu" }) { ersteller { code } } }'
    expect((await ask(task)).data.upsertAufgabe.ersteller.code).toBe(1)
  })

  test('respect the locks of other users, and deleting reports the refused records', async () => {
    const lock = `mutation l($key: [PrimaryKey]!) { setObjectLock(objectType: KUNDE, objectPrimaryKey: $key, application: "tab 1") { lockResult ownerCode } }`
    expect((await ask(lock, { key: ['8'] })).data.setObjectLock.lockResult).toBe('SET_LOCK_OK')
    expect((await ask(lock, { key: ['5'] })).data.setObjectLock).toEqual({
      lockResult: 'OBJECT_HAS_LOCK',
      ownerCode: 2,
    })
    const remove = `mutation d($keys: [String]!) { deleteEntity(objectType: KUNDENANSPRECHPARTNER, keys: $keys) { deletedRecords errorMessages { primaryKey } } }`
    const { deleteEntity } = (await ask(remove, { keys: ['400', '999999'] })).data
    expect(deleteEntity).toEqual({ deletedRecords: 1, errorMessages: [{ primaryKey: '999999' }] })
  })
})

test('subscribers are notified of changes, even after reconnecting', async () => {
  const heard: string[] = []
  const client = createClient({
    url: `${server.origin.replace('http', 'ws')}/graphql`,
    webSocketImpl: WebSocket,
    shouldRetry: () => true,
    retryWait: () => tick(20) as Promise<void>,
    connectionParams: { authorization: `bearer ${session.token}`, 'x-tarnwell-mandant': 1 },
  })
  const query = 'subscription { entityChangend(objectType: [KUNDE]) { changeType objCode } }'
  client.subscribe<any>(
    { query },
    { next: ({ data }) => heard.push(data.entityChangend.objCode), error() {}, complete() {} },
  )
  await tick(150)
  sandbox.controls.put('customer', { code: 30, ort: 'Trier' })
  await tick(50)
  sandbox.controls.dropSockets()
  await tick(250)
  sandbox.controls.put('customer', { code: 31, ort: 'Trier' })
  await tick(50)
  expect(heard).toEqual([30, 31])
  await client.dispose()
})

test('uploads, attaches and downloads a temporary file', async () => {
  const headers = { authorization: `bearer ${session.token}`, mandantenCode: '1' }
  const body = new FormData()
  body.append('myFile', new File(['hello'], 'brief.txt', { type: 'text/plain' }))
  const answer = await fetch(`${server.origin}/api/file?type=TempDatei`, { method: 'POST', headers, body })
  const { generatedObject, downloadUrl } = (await answer.json()) as Record<string, string>
  expect(await (await fetch(downloadUrl!, { headers })).text()).toBe('hello')
  expect((await fetch(downloadUrl!, { headers, method: 'HEAD' })).ok).toBe(true)
  const picture = await fetch(`${server.origin}/api/file/inlinemailimage`, { method: 'POST', headers, body })
  expect([picture.status, (await picture.json()).message]).toEqual([400, 'file fehlt'])
  const attach = `mutation m($relations: InputNotizRelation) { upsertNotiz(input: { titel: "Neu" }, relations: $relations) { anhaenge { filename } } }`
  const relations = { attachements: { add: [{ tempFileId: generatedObject, name: 'brief.txt' }] } }
  expect((await ask(attach, { relations })).data.upsertNotiz.anhaenge).toEqual([{ filename: 'brief.txt' }])
})

test('a fault applies only to the next matching request', async () => {
  await send('/sandbox/fault', [{ on: 'getKunden', code: 'USER_RIGHTS' }])
  expect((await ask(customers)).errors[0].extensions.code).toBe('USER_RIGHTS')
  expect((await ask(customers)).errors).toBeUndefined()
})
