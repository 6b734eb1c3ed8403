// @vitest-environment node
import { expect, test } from 'vitest'
import { applyColumnLayout, columnLayoutOf, readColumnLayout } from './columnLayout.ts'
import type { ColumnConfig } from './schema.ts'

const columns = [
  { id: 'name', width: 200 },
  { id: 'city', width: 100 },
  { id: 'street', width: 100, defaultHidden: true },
  { id: 'objectLock', width: 43, defaultHidden: true },
] as ColumnConfig[]
const untouched = {
  columnOrder: [],
  hiddenColumns: ['selection', 'street', 'objectLock'],
  columnResizing: { columnWidths: {} },
}

test.each([
  ['nothing', {}, null],
  ['a column that comes and goes by itself', { hiddenColumns: ['street'] }, null],
  ['a width', { columnResizing: { columnWidths: { city: 150 } } }, { columns: { city: { width: 150 } } }],
  ['a shown column', { hiddenColumns: [] }, { columns: { street: { hidden: false } } }],
  ['the order', { columnOrder: ['selection', 'city', 'name', 'street'] }, { order: ['city', 'name', 'street'] }],
])('stores %s', (_, change, stored) => {
  expect(columnLayoutOf(columns, { ...untouched, ...change }, null)).toEqual(stored)
})

test('what was stored once stays stored, though it is as at the start again', () => {
  const stored = { order: ['city', 'name', 'street'], columns: { city: { width: 150 } } }
  expect(columnLayoutOf(columns, untouched, stored)).toEqual({
    order: ['name', 'city', 'street'],
    columns: { city: { width: 150 } },
  })
})

test.each([
  [null, null],
  ['broken', null],
  [{ order: 'name', columns: { city: 5, name: { width: '200', hidden: 'yes' } } }, null],
  [
    { order: ['city', 5], columns: { city: { width: 150 } } },
    { order: ['city'], columns: { city: { width: 150 } } },
  ],
])('reads of %j what is a layout', (stored, layout) => {
  expect(readColumnLayout(stored)).toEqual(layout)
})

test('a column that is gone is skipped, a new one stands at the end', () => {
  const layout = { order: ['gone', 'city'], columns: { gone: { width: 5 }, name: { hidden: true } } }
  const arranged = applyColumnLayout(columns, layout)
  expect(arranged.map(({ id }) => id)).toEqual(['city', 'name', 'street', 'objectLock'])
  expect(arranged[1]).toMatchObject({ defaultHidden: true, width: 200 })
})
