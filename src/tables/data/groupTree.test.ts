// @vitest-environment node
import { expect, test } from 'vitest'
import type { TableRecord } from '../columns.ts'
import { mergeGroupPage, placeholders, placePage } from './groupTree.ts'

/**
 * Both ends are included: `records(4, 5)` gives two rows.
 */
const records = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }))
const group = (value: string | null, subRows: TableRecord[]) => ({
  isGrouped: true,
  meta: { groupByVal: value },
  subRows,
})
/**
 * Writes a tree as nested arrays: a group is its value followed by its rows, and a placeholder is
 * a dot sign.
 */
const show = (rows: TableRecord[]): unknown[] =>
  rows.map((row) => (row.skeleton ? '…' : row.isGrouped ? [row.meta.groupByVal, ...show(row.subRows)] : row.id))

// However many rows are still to come, at most two placeholders follow the page: 3 of 10 rows show
// two, 3 of 4 show one. Rows beyond a smaller new total disappear.
test.each([
  ['first page of several', [], 0, records(1, 3), 10, [1, 2, 3, '…', '…']],
  ['the last page', [...records(1, 3), ...placeholders(2, [])], 3, records(4, 5), 5, [1, 2, 3, 4, 5]],
  ['all rows but one', [], 0, records(1, 3), 4, [1, 2, 3, '…']],
  ['fewer rows than before', records(1, 5), 0, records(1, 2), 2, [1, 2]],
])('%s', (_, rows, offset, items, total, expected) => {
  expect(show(placePage(rows, [], offset, { items, total }))).toEqual(expected)
})

test('a page is added to its group, even to the one without a value, and the old tree is not changed', () => {
  const tree = [group('Köln', placeholders(3, ['Köln'])), group(null, placeholders(1, [null]))]
  const filled = mergeGroupPage(tree, [null], 0, { items: records(7, 7), total: 1 })
  expect(show(filled)).toEqual([
    ['Köln', '…', '…', '…'],
    [null, 7],
  ])
  expect(show(tree)[1]).toEqual([null, '…'])
  // The group that was not filled stays the same object, not just an equal one.
  expect(filled[0]).toBe(tree[0])
})
