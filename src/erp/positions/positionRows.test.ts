// @vitest-environment node
import { expect, test } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import { canEdit } from './positionKinds.ts'
import {
  calculatePositionTotals,
  canMove,
  type Position,
  placeAt,
  relationOf,
  shownRows,
  toRemove,
  uncertainRows,
  wholesOf,
  withRefused,
  withWholes,
} from './positionRows.ts'
import { isHidden, keepPartsListAmountBeforeAmount } from './usePositionLayout.ts'

/** Parses "a B(c d) e": capitals are bills of materials, followed by their parts in brackets. */
function rowsOf(text: string): Position[] {
  // 0 stands for no bill of materials, which is unambiguous because the ids start at 1.
  let parent = 0
  return text
    .replaceAll(' ', '')
    .split('')
    .flatMap((key, index) => {
      // The bracket directly follows its bill, so its index equals the bill's id. In `aB(cde)` the
      // bracket has index 2 and B has index 1, thus id 2. This only works because the spaces are
      // removed first.
      if (key === '(') parent = index
      if (key === ')') parent = 0
      // Brackets yield no row but still use up an id: c in `aB(cde)` has id 4, not 3.
      if (!/\w/.test(key)) return []
      const positionKind = key === key.toUpperCase() ? 'STUECKLISTE' : 'STANDARD'
      return { key, id: index + 1, positionKind, posId: parent }
    })
}
const rows = rowsOf('a B(cde) f G(h)')
const keys = (positions: readonly Position[]) => positions.map(({ key }) => key).join('')
/**
 * Opened bills are looked up by key, whereas parts point to their bill by id.
 */
const opened = { B: true }

test('hides parts until their bill of materials is opened', () => {
  expect([keys(shownRows(rows, {})), keys(shownRows(rows, opened))]).toEqual(['aBfG', 'aBcdefG'])
  const shown = shownRows(rows, opened)
  expect(shown.map((row, index) => relationOf(row, shown[index + 1], opened, wholesOf(rows)))).toEqual([
    undefined,
    'open',
    'part',
    'part',
    'lastPart',
    undefined,
    'closed',
  ])
  // Nothing is opened at first. The refused part h opens its bill G, while B stays closed.
  expect(keys(shownRows(rows, withRefused({}, rows, new Map([['h', 'refused']]))))).toBe('aBfGh')
  // A has id 1, but the remaining rows only refer to the ids 2 and 9. A bill without rows for its
  // parts therefore counts as neither open nor closed.
  const [withoutParts] = rowsOf('A')
  expect(relationOf(withoutParts!, undefined, {}, wholesOf(rows.slice(2)))).toBe(undefined)
})

// For a onto G, the part h is skipped because G is closed, and no row is left to insert before,
// hence undefined.
test.each<[string, string, string | undefined, string]>([
  // moved row, target row, row before which it is inserted
  ['f', 'a', 'a', 'upwards: in the place of the other'],
  ['a', 'f', 'G', 'downwards: behind the other'],
  ['a', 'G', undefined, 'behind a closed bill and its parts'],
  ['a', 'd', 'e', 'a single article goes into the midst of a bill'],
])('moves %s onto %s and inserts it before %s: %s', (row, target, before, _) => {
  expect(placeAt(rows, row, target, opened)).toBe(before)
})

test('only allows single articles inside an open bill of materials', () => {
  const byKey = (key: string) => rows.find((row) => row.key === key)!
  const may = (row: Position, target: string) => canMove(rows, row, byKey(target), opened)
  const text = { ...byKey('a'), positionKind: 'TEXTZEILE' }
  // Moving down onto e is allowed even for a text, because e is the last part and the text lands
  // behind the whole bill. B is refused since it is open: behind it would be among its parts.
  expect(['B', 'c', 'd', 'e', 'f', 'G'].filter((target) => may(text, target))).toEqual(['e', 'f', 'G'])
  // Moving up, the row lands before its target. B is therefore fine although it is open, but e is
  // not, as that place is still inside the bill.
  expect(['a', 'B', 'c', 'e'].filter((target) => may({ ...byKey('f'), positionKind: 'TEXTZEILE' }, target))).toEqual([
    'a',
    'B',
  ])
  // A bill of materials cannot be moved onto its own parts.
  expect(['c', 'e', 'f'].filter((target) => may(byKey('B'), target))).toEqual(['f'])
})

test('removes a bill of materials with its parts, and asks before removing more than one row', () => {
  expect(toRemove(rows, ['a'])).toEqual({ rows: ['a'], isMany: false })
  expect(toRemove(rows, ['B'])).toEqual({ rows: ['B'], isMany: true })
  // c is not named because it goes with B.
  expect(toRemove(rows, ['B', 'c', 'f'])).toEqual({ rows: ['B', 'f'], isMany: true })
})

test('the sums of a changed row, of its bill of materials and below it are uncertain until the server answers', () => {
  const sum = { key: 'sum', id: 99, positionKind: 'ZWISCHENSUMME' }
  // The first sum stands above every change and stays certain. The result lists the changed row
  // first and then the others in the order of the document, so B follows c.
  const uncertain = (key: string) => [...uncertainRows([sum, ...rows, { ...sum, key: 'last' }], new Set([key]))]
  expect([uncertain('c'), uncertain('f')]).toEqual([
    ['c', 'B', 'last'],
    ['f', 'last'],
  ])
})

test('the total of an incoming delivery note adds the calculated rows, but not the parts of bills of materials', () => {
  const rows = [
    ['1', 'STANDARD', 0.1],
    ['2', 'STUECKLISTE', 16],
    ['2.1', 'STANDARD', 9],
    ['2.2', 'STANDARD', 7],
    ['3', 'TITEL', null],
    ['3.1', 'STANDARD', 0.2],
    ['', 'ZWISCHENSUMME', 16.3],
  ] as const
  // `posId` is left out on purpose, as `withWholes` returns rows that have the property unchanged.
  const positions = rows.map(([number, positionKind, totalPriceNet], id) => ({
    id,
    number,
    positionKind,
    totalPriceNet,
  }))
  // The bill with number 2 has id 1, which 2.1 and 2.2 receive. 3.1 gets none, because 3 is a
  // title.
  expect(withWholes(positions).map(({ posId = 0 }: AnyRecord) => posId)).toEqual([0, 0, 1, 1, 0, 0, 0])
  // In cents this is 10 + 1600 + 0 + 20 = 1630: the parts and the subtotal are skipped, and the
  // title without a total counts as 0.
  expect(calculatePositionTotals(withWholes(positions))).toBe(16.3)
})

test.each([
  [{ positionKind: 'TITEL' }, ['longtext']],
  [{ positionKind: 'SEITENUMBRUCH' }, []],
  [{ positionKind: 'STANDARD' }, ['longtext', 'amount', 'singlePriceNet']],
  [{ positionKind: 'STANDARD', posId: 3, partsListAmount: 2 }, ['longtext', 'partsListAmount', 'singlePriceNet']],
  [{ positionKind: 'STUECKLISTE' }, ['longtext', 'amount']],
  [
    {
      positionKind: 'STUECKLISTE',
      partsListType: 'STUECKLISTE_WIRD_ZU_ARTIKEL_MIT_SUB_POSITIONEN_IM_LANGTEXT',
    },
    ['amount'],
  ],
])('in a row like %o these fields can be edited: %s', (position, fields) => {
  const all = ['longtext', 'partsListAmount', 'amount', 'singlePriceNet']
  // The filter keeps the order of `all`, so the expected fields must be listed in that order.
  expect(all.filter((field) => canEdit(position, field))).toEqual(fields)
})

test.each([
  ['amount unit partsListAmount', 'partsListAmount amount unit'],
  ['partsListAmount unit amount', 'unit partsListAmount amount'],
  ['unit partsListAmount', 'unit partsListAmount'],
])('moves the amount of parts before the amount: %s', (order, expected) => {
  expect(keepPartsListAmountBeforeAmount(order.split(' ')).join(' ')).toBe(expected)
})

// A column is hidden if the layout's `order` knows it but `visibility` lacks it. `valueNet` is not
// in `order`, so it stays visible.
test.each([
  ['a column that the user has hidden', 'vat', ['netto', 'konto'], ['netto', 'konto', 'vat'], true],
  ['a column that the layout knows by another name', 'valueNet', ['netto', 'konto'], ['netto', 'konto', 'vat'], false],
  ['any column without a layout', 'valueNet', [], [], false],
])('%s', (_, id, visibility, order, hidden) => {
  expect(isHidden(id, { visibility, order, width: {} }, { visibility: [], order: [], width: {} })).toBe(hidden)
})
