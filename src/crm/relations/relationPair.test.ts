import { expect, it } from 'vitest'
import { changesOf, isChanged, missingIn, type RelationPair, reverseOf } from './relationPair.ts'

const customer = (id: number) => ({ id, data: { __typename: 'Kunde', id } })
const supplier = (id: number) => ({ id, data: { __typename: 'Lieferant', id } })
const pair: RelationPair = {
  businessPartnerA: customer(1),
  businessPartnerB: customer(2),
  id: 7,
  reverseId: 8,
  type: { id: 20, name: 'Tochter' },
  reverseType: { id: 21, name: 'Mutter' },
}

it('only sends the changes of each direction', () => {
  expect(isChanged(pair, structuredClone(pair))).toBe(false)
  expect(changesOf({ ...pair, type: { id: 22, name: 'Steuerberater' } }, pair)).toEqual({
    forward: { connectionId: 22 },
    reverse: {},
  })
  // A supplier with the same id as the previous customer is a change.
  expect(changesOf({ ...pair, businessPartnerB: supplier(2) }, pair)).toEqual({
    forward: { sdObjMemberIdB: 2, sdObjTypeB: 'LIEFERANT', contactIdB: 0 },
    reverse: { sdObjMemberIdA: 2, sdObjTypeA: 'LIEFERANT', contactIdA: 0 },
  })
  expect(missingIn({ ...pair, reverseType: null })).toBe('COMMON.RELATION_TYPE')
  // A direction that was missing is created with both companies.
  expect(
    changesOf({ ...pair, businessPartnerB: supplier(2) }, { ...pair, reverseId: undefined, reverseType: undefined })
      .reverse,
  ).toEqual({
    sdObjTypeA: 'LIEFERANT',
    sdObjMemberIdA: 2,
    sdObjTypeB: 'KUNDE',
    sdObjMemberIdB: 1,
    connectionId: 21,
  })
})

const half = (id: number, a: number, b: number, type = 'KUNDE') => ({
  id,
  sdObjTypeA: 'KUNDE',
  sdObjMemberIdA: a,
  sdObjTypeB: type,
  sdObjMemberIdB: b,
})
it.each([
  [
    'several relations',
    [half(5, 1, 2, 'LIEFERANT'), half(4, 2, 1), half(3, 1, 2), half(2, 2, 1), half(1, 1, 2)],
    [undefined, 3, 4, 1, 2],
  ],
  ['ids far apart', [half(1, 1, 2), half(90, 2, 1)], [90, 1]],
  ['an older relation without its other direction', [half(1, 1, 2), half(7, 1, 2), half(8, 2, 1)], [undefined, 8, 7]],
  [
    'two relations that have lost one direction each',
    [half(1, 1, 2), half(5, 1, 2), half(6, 2, 1), half(12, 2, 1)],
    [undefined, 6, 5, undefined],
  ],
  [
    'a direction that could belong to two relations',
    [half(1, 1, 2), half(2, 2, 1), half(3, 1, 2)],
    [undefined, undefined, undefined],
  ],
])('finds the other direction with %s', (_, halves, expected) => {
  expect(halves.map((one) => reverseOf(one, halves)?.id)).toEqual(expected)
})
