// @vitest-environment node
import { expect, test } from 'vitest'
import { Unreadable } from '../grid/unreadable.ts'
import { NotSent } from './draftChanges.ts'
import { checkForParts, forParts } from './draftParts.ts'

test('what is typed for a bill of materials applies to each of its parts', () => {
  const rows = [
    { key: 'new', id: 1, positionKind: 'TITEL' },
    { key: 'new.1', id: 2, amount: 1 },
    { key: 'new.2', id: 3, amount: 0.1 },
    { key: '9', id: 9, amount: 5 },
  ]
  // The price was typed and removed again.
  const typed = { amount: 3, discount: '5', singlePriceNet: 0 }
  expect(forParts({ kind: 'edit', row: 'new', values: typed }, 'new', rows)).toEqual([
    { kind: 'edit', row: 'new.1', values: { amount: 3, discount: '5' } },
    { kind: 'edit', row: 'new.2', values: { amount: 0.3, discount: '5' } },
  ])
  expect(forParts({ kind: 'edit', row: 'new', values: { singlePriceNet: 0 } }, 'new', rows)).toEqual([])
  expect(forParts({ kind: 'remove', rows: ['9', 'new'] }, 'new', rows)).toEqual({
    kind: 'remove',
    rows: ['9', 'new', 'new.1', 'new.2'],
  })
  const other = { kind: 'edit', row: '9', values: { amount: 7 } } as const
  expect(forParts(other, 'new', rows)).toBe(other)
})

test.each([
  ['an amount and a discount', { amount: 3, discount: '5' }, true],
  ['a price that was removed again', { singlePriceNet: null }, true],
  ['a price', { singlePriceNet: 5 }, false],
  ['a text that is not a number', { amount: new Unreadable('3x') }, false],
])('whether parts can take %s', (_, typed, isTaken) => {
  const values = { bomStyle: 'BOM_STYLE_2', longtext: 'Set', amount: 1 }
  const check = () => checkForParts({ kind: 'add', row: 'new', values }, { ...values, ...typed, key: 'new' })
  if (isTaken) expect(check).not.toThrow()
  else expect(check).toThrow(NotSent)
})
