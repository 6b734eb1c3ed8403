import { describe, expect, test } from 'vitest'
import { arrange, readArrangement } from './arrangement.ts'
import type { Column } from './columns.ts'
import { defineList } from './defineList.ts'
import { createTable } from './grid/table.ts'
import { cardColumns, requestFields, rowFlags } from './listColumns.ts'

test('the compiler rejects fields that an entity does not have', () => {
  defineList({
    entity: 'customer',
    // @ts-expect-error the entity has no such sort field
    defaultSort: { field: 'nme', direction: 'ASCENDING' },
    columns: [
      // @ts-expect-error the entity has no such field
      { id: 'nme', title: 'COMMON.NAME', width: 1 },
      // @ts-expect-error the group has no such field
      { id: 'groupId', accessor: 'group.nme', title: 'COMMON.NAME', width: 1 },
      // @ts-expect-error filters are sent to the id, so it must be a field
      { id: '123', accessor: 'name', title: 'COMMON.NAME', width: 1, groupable: false, filter: 'Search' },
      { id: '123', accessor: 'name', title: 'COMMON.NAME', width: 1, groupable: false },
    ],
  })
})

describe('the fields that a list requests', () => {
  const ask = (...columns: Column[]) => requestFields({ entity: 'appointment', columns }, columns)
  test.each<[string, Column, object]>([
    ['a plain value', { id: 'x', accessor: 'title' }, { title: null }],
    [
      'a value inside a list, without its index',
      { id: 'x', accessor: 'appointmentAttendeeList.0.userId' },
      { appointmentAttendeeList: { id: null, userId: null, user: { id: null } } },
    ],
    [
      'a period',
      { id: 'startDate', cell: { type: 'Date', spanEnd: 'endDate' } },
      { startDate: null, endDate: null, isWholeDay: null },
    ],
    ['a custom field', { id: 'Feld7', accessor: () => 1 }, { customFieldList: { key: null, value: null } }],
    [
      'a value that customers and suppliers share',
      { id: 'businessPartner.data.name' },
      {
        businessPartner: { id: null, data: { customer: { id: null, name: null }, supplier: { id: null, name: null } } },
      },
    ],
  ])('%s', (_, column, fields) => {
    // The right to change an appointment depends on these.
    const ofRights = { userId: null, privat: null, appointmentAttendeeList: [{ id: null, user: { id: null } }] }
    expect(ask(column)).toEqual({ id: null, ...ofRights, ...fields })
  })

  test('one path may be the start of another, in any order', () => {
    const [user, name] = [{ id: 'user' }, { id: 'user.displayName' }]
    expect(ask(user, name)).toEqual(ask(name, user))
  })
  test.each([
    ['nonsense', /Field nonsense not found in entity appointment/],
    ['title.name', /Expected to receive null for scalar field/],
    ['user', /Expected to receive object config for relation field/],
  ])('%s is refused', (id, message) => {
    expect(() => ask({ id })).toThrow(message)
  })
  test('a column may show a whole record whose fields the list defines', () => {
    const fields = { user: { displayName: null } }
    expect(requestFields({ entity: 'appointment', columns: [], fields }, [{ id: 'user' }])).toMatchObject(fields)
  })
})

test('a card has fixed places, and a line that the user can add for each other column', () => {
  const columns: Column[] = [{ id: 'name' }, { id: 'number', hidden: true }, { id: 'city' }]
  const shown = cardColumns({ title: 'name', second: ['number'], extra: [{ id: 'picture' }] }, columns)
  expect(shown.map(({ id, hidden = false, fixed = false }) => [id, hidden, fixed])).toEqual([
    ['picture', false, true],
    ['name', false, true],
    ['number', false, true],
    ['city', true, false],
  ])
})

test.each([
  [{ status: 'ERLEDIGT' }, { isStruckThrough: true }],
  [{ status: 'OFFEN', read: false, user: { id: 1 } }, { isUnread: true }],
  [{ read: null, user: { id: 1 } }, {}],
  [{ read: false, user: { id: 2 } }, {}],
  [{ frozen: true, isClosed: null }, { isShade1: true }],
  [{ frozen: true, isClosed: true }, {}],
])('a row with %j looks %j', (record, flags) => {
  const rowRules = [
    { when: { status: 'ERLEDIGT' }, look: 'isStruckThrough' },
    { when: { frozen: true, isClosed: false }, look: 'isShade1' },
  ] as const
  expect(rowFlags(record, { rowRules, readMark: { field: 'read', owner: 'user.id' } }, 1)).toEqual(flags)
})

describe('column arrangement', () => {
  const columns: Column[] = [
    { id: 'name', width: 200 },
    { id: 'city', width: 100 },
    { id: 'street', width: 100, hidden: true },
  ]
  test('stores only what the user changed', () => {
    const kept: unknown[] = []
    const table = createTable({ columns, onArrange: (next) => kept.push(next) })
    table.toggleHideColumn('city')
    table.setColumnOrder(['city', 'name', 'street'])
    table.toggleHideColumn('street')
    expect(kept).toEqual([
      { columns: { city: { hidden: true } } },
      { order: ['city', 'name', 'street'], columns: { city: { hidden: true } } },
      // a column that is shown again comes last
      { order: ['name', 'street', 'city'], columns: { city: { hidden: true }, street: { hidden: false } } },
    ])
  })

  test('the column that names the record takes the spare width until the user resizes a column', () => {
    const table = createTable({ columns: [{ id: 'name', names: true, width: 100 }, columns[1]!] })
    const widths = () => table.columns.map(({ width, grows }) => [width, grows])
    expect(widths()).toEqual([
      [100, true],
      [100, false],
    ])
    const pointer = (type: string, clientX: number) => new MouseEvent(type, { clientX }) as never
    table.startResizing('city', pointer('mousedown', 0), [400])
    document.dispatchEvent(pointer('mousemove', 30))
    document.dispatchEvent(pointer('mouseup', 30))
    expect(widths()).toEqual([
      [400, false],
      [130, false],
    ])
  })

  test('skips removed columns and puts new ones last', () => {
    const stored = { order: ['gone', 'city'], columns: { gone: { width: 5 }, name: { hidden: true } } }
    const arranged = arrange(columns, stored)
    expect(arranged.map(({ id }) => id)).toEqual(['city', 'name', 'street'])
    expect(arranged[1]).toMatchObject({ hidden: true, width: 200 })
  })

  test.each([
    [null, null],
    ['broken', null],
    [{ order: 'name', columns: { city: 5, name: { width: '200', hidden: 'yes' } } }, null],
    [
      { order: ['city', 5], columns: { city: { width: 150 } } },
      { order: ['city'], columns: { city: { width: 150 } } },
    ],
  ])('reads from %j the arrangement %j', (stored, arrangement) => {
    expect(readArrangement(stored)).toEqual(arrangement)
  })
})
