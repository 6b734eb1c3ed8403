import { expect, it } from 'vitest'
import { NIL_UUID } from '../lib/text.ts'
import {
  buildRatingUpdate,
  matchRatingStatus,
  probabilityForStatus,
  roundProbability,
  statusForProbability,
} from './opportunityRating.ts'

it('rounds to tens between 0 and 100', () => {
  expect([14, 15, 34, 35, 104, -5].map(roundProbability)).toEqual([10, 20, 30, 40, 100, 0])
})

it.each([
  ['ACTIVE', 0, 0, 'LOST'],
  ['LOST', 30, 30, 'ACTIVE'],
  ['LOST', '30 %', 30, 'ACTIVE'],
  ['LOST', 'viel', 0, 'ACTIVE'],
  ['CONVERTED_TO_OFFER', 0, 0, 'CONVERTED_TO_OFFER'],
  ['HIDE', 50, 50, 'HIDE'],
] as const)(
  'a %s opportunity with the probability %s changes to %i %% and %s',
  (before, typed, probabilityPercent, status) => {
    expect(statusForProbability(before, typed)).toEqual({ probabilityPercent, status })
  },
)

it('choosing a rating or status sets the probability', () => {
  const id = 'a0babde2-53ef-4493-91fe-62dfc3177bcf'
  expect(buildRatingUpdate(id, 60, 'LOST')).toEqual({ probabilityPercent: 60, ratingStatusId: id, status: 'ACTIVE' })
  expect(buildRatingUpdate('-3', 40)).toEqual({ probabilityPercent: 40 })
  expect(probabilityForStatus('CONVERTED_TO_ORDER')).toEqual({ probabilityPercent: 100, ratingStatusId: NIL_UUID })
  expect(probabilityForStatus('ACTIVE')).toBeUndefined()
  const rating = { id, ratingValue: 60 }
  expect(matchRatingStatus({ value: 60 }, { value: rating })).toBe(rating)
  expect(matchRatingStatus({ value: 50 }, { value: rating })).toBeNull()
})
