/*
 * Checks how list schemas turn into server requests, column settings, card layouts and row flags.
 * Small schemas or single columns go through the real entity model and the real texts, so the
 * expected German title and the entity fields must exist there. No cell renderers are needed: an
 * empty object stands in for them, because the tests look at plain settings and never draw a cell.
 */
import { describe, expect, test } from 'vitest'
import {
  compileCard,
  compileCardColumns,
  compileColumn,
  compileColumns,
  requestFields,
  rowFlags,
} from './compileSchema.ts'
import { defineList } from './defineList.ts'
import type { TableSchemaColumn } from './schema.ts'

// The checking happens in the type checker, not at run time: each expect-error mark fails the type
// check once its line is accepted. The last column is the valid counterpart, since an id that is
// no field passes when the column neither filters nor groups.
test('the compiler knows the fields of an entity', () => {
  defineList({
    entity: 'customer',
    columns: [
      // @ts-expect-error no such field
      { id: 'nme', title: 'COMMON.NAME', width: 1 },
      // @ts-expect-error no such field behind the group
      { id: 'groupId', accessor: 'group.nme', title: 'COMMON.NAME', width: 1 },
      // @ts-expect-error filters are sent to the id
      { id: '123', accessor: 'name', title: 'COMMON.NAME', width: 1, groupable: false, filter: 'Search' },
      { id: '123', accessor: 'name', title: 'COMMON.NAME', width: 1, groupable: false },
    ],
  })
})

describe('what a list asks for', () => {
  // The columns are passed twice, because requestFields takes the ones to ask for separately from
  // the schema.
  const ask = (...columns: TableSchemaColumn[]) => requestFields({ entity: 'appointment', columns }, columns)
  test.each<[string, TableSchemaColumn, object]>([
    ['a plain value', { id: 'x', accessor: 'title' }, { title: null }],
    [
      'a value behind a list, without its place',
      { accessor: 'appointmentAttendeeList.0.userId' },
      { appointmentAttendeeList: { id: null, userId: null } },
    ],
    [
      'a period',
      { accessor: 'startDate', cell: { type: 'Date', params: { spanEnd: 'endDate' } } },
      { startDate: null, endDate: null, isWholeDay: null },
    ],
    [
      'a custom field',
      { id: 'Feld7', accessor: () => 1, cell: 'Custom' },
      { customFieldList: { key: null, value: null } },
    ],
    [
      'a value of customers and suppliers',
      { accessor: 'businessPartner.data.name' },
      {
        businessPartner: { id: null, data: { customer: { id: null, name: null }, supplier: { id: null, name: null } } },
      },
    ],
  ])('%s', (_, column, fields) => {
    // The id is expected in each case although no column names it; it is added for the entity
    // itself and for nested records.
    expect(ask(column)).toEqual({ id: null, ...fields })
  })

  // On its own, `user` is refused as a relation without subfields. Together with
  // `user.displayName` it adds nothing, whichever of the two comes first.
  test('a path may begin another, whatever the order', () => {
    const [user, name] = [{ accessor: 'user' }, { accessor: 'user.displayName' }]
    expect(ask(user, name)).toEqual(ask(name, user))
  })
  // One case for each way a path can disagree with the model: an unknown name, a step below a
  // scalar, and a relation that stops short of a field.
  test.each([
    ['nonsense', /Field nonsense not found in entity appointment/],
    ['title.name', /Expected to receive null for scalar field/],
    ['user', /Expected to receive object config for relation field/],
  ])('%s is refused', (accessor, message) => {
    expect(() => ask({ accessor })).toThrow(message)
  })
})

test.each<[string, TableSchemaColumn, object]>([
  [
    'a key with a context',
    { id: 'a', title: ['FIELDS.requiredTime', { context: 'd' }] },
    { title: 'Zeitbedarf (Tage)' },
  ],
  ['a text that is no key', { id: 'a', title: 'Eigenes Feld' }, { title: 'Eigenes Feld' }],
  ['a filter by its name', { id: 'a', filterable: { type: 'RequiredTime' } }, { filterType: 'requiredTime' }],
  ['no filter by its value', { id: 'a', filterable: { type: 'requiredTime' } }, { filterType: undefined }],
  ['an amount', { id: 'a', cell: 'Currency' }, { dataType: 'price' }],
])('a column with %s', (_, column, compiled) => {
  // Only the properties named in the case are compared, so other settings can be added without
  // touching these cases.
  expect(compileColumn(column, {})).toMatchObject(compiled)
})

test('cards show the lines of the schema, then one for every other column', () => {
  const { columns, ...list } = defineList({
    entity: 'customer',
    columns: [
      { id: 'name', title: 'COMMON.NAME', width: 100 },
      { id: 'number', title: 'COMMON.NUMBER', width: 100 },
      { id: 'city', title: 'COMMON.CITY', width: 100, cell: 'Text' },
    ],
    card: { title: 'name', lines: [{ key: 'info', title: 'COMMON.INFO', columns: ['number'] }] },
  })
  const schema = { ...list, columns }
  // The access check lets all three columns through here, so only the placing of columns decides
  // the result.
  const card = compileCard(schema, columns, ({ id }) => id !== 'secret')!
  // `name` is the card's title and `number` stands in the info line, so only `city` gets a line of
  // its own, which also carries its cell type.
  expect(card.info.map(({ key, columns, type }) => [key, columns, type])).toEqual([
    ['info', ['number'], undefined],
    ['city', ['city'], 'Text'],
  ])
  // The info line becomes a column that can be shown or hidden. `city` needs no such extra column,
  // because its line and its column share one id.
  const shown = compileCardColumns(schema, columns, card, {}).map(({ id, defaultHidden }) => [id, defaultHidden])
  expect(shown).toEqual([
    ['name', false],
    ['info', false],
    ['number', true],
    ['city', true],
  ])
  // The table keeps its three columns; the `info` column exists for cards only.
  expect(compileColumns(columns, {})).toHaveLength(3)
})

// The user is number 1. A null `read` is not unread, and another owner's record is not bold. A
// null `isClosed` meets a rule that wants false, while true breaks it.
test.each([
  [{ status: 'ERLEDIGT' }, { isStruckThrough: true }],
  [{ status: 'OFFEN', read: false, user: { id: 1 } }, { isBold: true }],
  [{ read: null, user: { id: 1 } }, {}],
  [{ read: false, user: { id: 2 } }, {}],
  [{ frozen: true, isClosed: null }, { isShade1: true }],
  [{ frozen: true, isClosed: true }, {}],
  [{ objectLock: 7 }, { isShade3: true }],
])('a row with %j looks %j', (record, flags) => {
  const list = defineList({
    entity: 'task',
    columns: [],
    rowRules: [
      { when: { status: 'ERLEDIGT' }, look: 'isStruckThrough' },
      { when: { frozen: true, isClosed: false }, look: 'isShade1' },
    ],
    readMark: { field: 'read', owner: 'user.id' },
  })
  expect(rowFlags(record, list, 1)).toEqual(flags)
})
