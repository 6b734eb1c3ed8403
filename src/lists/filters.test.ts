/*
 * Runs the filters of the defined lists against a sandbox server over HTTP, using the same query
 * and filter builders as the tables. For each list it loads records, takes a real value for each
 * filterable column and expects the filter to find that record, then tries a foreign value that
 * must find nothing. The server and the token are shared by all tests and are set up once before
 * them. A new list is covered as soon as definedLists returns it, and it needs sandbox records to
 * pass.
 */
import { print } from 'graphql'
import { DateTime } from 'luxon'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox.ts'
import { md5 } from '../../sandbox/sessions.ts'
import { buildListQuery, type DataFilter } from '../data/request.ts'
import { valueAt } from '../lib/paths.ts'
import type { Column, TableRecord } from '../tables/columns.ts'
import type { ListDefinition } from '../tables/defineList.ts'
import { FilterType } from '../tables/filters/filterTypes.ts'
import { readCell } from '../tables/grid/rows.ts'
import { requestFields } from '../tables/listColumns.ts'
import { listFilter } from '../tables/listFilter.ts'
import { definedLists } from './definedLists.ts'

const sandbox = new Sandbox({ today: '2026-01-15' })
let server: Awaited<ReturnType<Sandbox['listen']>>
let token = ''
beforeAll(async () => {
  server = await sandbox.listen()
  // The login expects the MD5 hash of the password, not the password itself.
  const { body } = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
  token = (body as { token: string }).token
})
afterAll(() => server.close())

/**
 * Sends one list query and brings both forms of answer into the same shape of rows and total.
 */
async function ask(list: ListDefinition, filter: DataFilter, size = 100) {
  const { query, variables, queryName, paged } = buildListQuery(
    { untyped: true, entity: list.entity, data: requestFields(list, list.columns), filter },
    size,
  )
  const response = await fetch(`${server.origin}/graphql`, {
    method: 'POST',
    headers: { authorization: `bearer ${token}`, 'x-tarnwell-mandant': '1' },
    body: JSON.stringify({ query: print(query), variables }),
  })
  const { data, errors } = await response.json()
  // GraphQL reports errors in the body, so they are checked here before data is read.
  expect(errors).toBeUndefined()
  const answer = data[queryName]
  // For a paged list the total comes from the server and not from the rows received, so a size of
  // 1 is enough when just the count matters. Otherwise the answer is the array itself.
  return paged ? { rows: answer.data as TableRecord[], total: answer.total } : { rows: answer, total: answer.length }
}

const kindOf = ({ filter }: Column) => (typeof filter === 'string' ? filter : filter?.type)
/**
 * Start of the following day, as the end of a range: a value on 15 January at 10:30 gives 16
 * January at 00:00.
 */
const dayAfter = (value: unknown) => DateTime.fromISO(String(value)).plus({ days: 1 }).startOf('day').toJSDate()
const chosen = (id: unknown) => [{ id }]
/**
 * First a function that turns a record's value into a matching filter value, then a value that
 * matches nothing. If the second is undefined, that check is left out.
 */
type Trial = [matching: (value: any) => unknown, foreign: unknown]

/** For each kind of filter: a value that finds the record, and a value that finds nothing. */
const trials: { [kind in keyof typeof FilterType]?: Trial } = {
  Search: [
    (value) =>
      String(value)
        .split(/[^\p{L}\p{N}]+/u)
        .find((word) => word) ?? '',
    'gibtesnicht',
  ],
  Number: [(value) => ({ from: Number(value), to: Number(value) }), { from: 9e9, to: null }],
  RequiredTime: [(value) => ({ from: Number(value), to: Number(value) + 1 }), { from: 9e9, to: null }],
  Date: [
    (value) => ({ startDate: DateTime.fromISO(value).startOf('day').toJSDate(), endDate: dayAfter(value) }),
    { startDate: new Date('1950-01-01'), endDate: new Date('1950-01-02') },
  ],
  Boolean: [(value) => chosen(!!value), undefined],
  BooleanNumber: [(value) => chosen(!!value), undefined],
  Picker: [chosen, chosen(-4711)],
}
/**
 * Fallback for kinds without an entry in trials. The enumeration value itself serves as the chosen
 * id, and there is no foreign value to try.
 */
const valuesOfEnumeration: Trial = [chosen, undefined]

// Excluded, because the mails of a folder are filtered by arguments of their own.
const lists = (await definedLists()).filter(({ list }) => list.entity !== 'mailboxContent')

test.each(lists)('every filter of $file finds its records', async ({ list }) => {
  // No filter entries are given, so this is the filter the list has by itself.
  const everything = listFilter(list, list.columns, []).filter!
  const { rows } = await ask(list, everything)
  expect(rows.length).toBeGreaterThan(0)

  // Collects columns without a cell type of their own that hold a boolean in at least one loaded
  // row. Such a column needs a type like 'Checkbox'.
  const bare = list.columns.filter(({ cell }) => !cell || cell === 'Default')
  const truths = bare.filter((column) => rows.some((row: TableRecord) => typeof readCell(column, row) === 'boolean'))
  expect(truths, 'booleans need a cell that shows text or an icon').toEqual([])

  for (const column of list.columns) {
    const kind = kindOf(column)
    if (!kind || ['ClosedStatus', 'EmailKind', 'TravelReceiptStatus'].includes(kind)) continue
    const [matching, foreign] = trials[kind] ?? valuesOfEnumeration
    // A picker filters by the key, so its value is read at the id: supplier.id, not the
    // supplier.name it shows. Other kinds filter by the shown value, so discountPerCent2 is read
    // at discountPerCent.
    const path = kind.endsWith('Picker') ? column.id : String(column.accessor ?? column.id)
    // A path through a list can yield an array. Flattening takes its first element and leaves a
    // single value as it is; an empty array gives undefined.
    const valueIn = (row: TableRecord) => [valueAt(row, path)].flat()[0]
    // Looks for the first loaded row with a usable value. false is accepted, so booleans are
    // tested with it too. If no row qualifies, the positive check is skipped.
    const row = rows.find((row: TableRecord) => ![undefined, null, '', 0].includes(valueIn(row) as never))
    const find = async (value: unknown, record?: TableRecord) => {
      // Records without an id are identified by primaryKey and objectType together. Without a
      // record there are no keys, and the filter runs over the whole list.
      const keys = record ? ('id' in record ? ['id'] : ['primaryKey', 'objectType']) : []
      const given = keys.map((key) => ({ [key]: { $eq: record![key] } }))
      const entry = { id: column.id, value: { value, filterType: FilterType[kind] } }
      const { filter } = listFilter(list, list.columns, [entry], '', given)
      expect(filter, `${column.id} can be sent`).toBeDefined()
      return (await ask(list, filter!, 1)).total
    }
    // The search is narrowed to this one record, so the total is 1 if the filter matches it and 0
    // if not, however many others share the value. For a Number of 119.5 the range runs from 119.5
    // to 119.5.
    if (row) expect(await find(matching(valueIn(row)), row), `${column.id} finds ${valueIn(row)}`).toBe(1)
    // Here no record is given, so a single match anywhere in the list fails the test.
    if (foreign) expect(await find(foreign), `${column.id} leaves out the others`).toBe(0)
  }
})
