import { DateTime, Settings } from 'luxon'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { getExclusiveEndDate, getInclusiveEndDate, movedAlong } from './periods.ts'

beforeAll(() => void (Settings.defaultZone = 'Europe/Berlin'))
afterAll(() => void (Settings.defaultZone = 'system'))

it.each([
  ['2026-03-12T00:00', '2026-03-11T23:59:59.999'],
  // The clock change is on the last day or the day after.
  ['2026-03-30T00:00', '2026-03-29T23:59:59.999'],
  ['2026-10-26T00:00', '2026-10-25T23:59:59.999'],
])('a whole day that ends at %s in the calendar kit lasts until %s', (exclusive, inclusive) => {
  const end = getInclusiveEndDate(true, DateTime.fromISO(exclusive))
  expect(end.toISO({ includeOffset: false })).toBe(inclusive)
  expect(getExclusiveEndDate(true, end)).toEqual(DateTime.fromISO(exclusive))
})

it('an end with a time does not change', () => {
  const end = DateTime.fromISO('2026-03-12T10:00')
  expect(getInclusiveEndDate(false, end)).toEqual(end)
  expect(getExclusiveEndDate(false, end)).toEqual(end)
})

it.each([
  ['15 minutes before', '2026-03-27T08:45', '2026-03-27T09:00', '2026-03-30T09:00', '2026-03-30T08:45'],
  ['on the evening before', '2026-03-27T18:00', '2026-03-28T09:00', '2026-03-30T09:00', '2026-03-29T18:00'],
  ['at midnight of the day before', '2026-10-22T00:00', '2026-10-23T00:00', '2026-10-26T00:00', '2026-10-25T00:00'],
])('a reminder %s keeps its local time across a clock change', (_, reminder, from, to, expected) => {
  const moved = movedAlong(DateTime.fromISO(reminder), DateTime.fromISO(from), DateTime.fromISO(to))
  expect(moved.toISO({ includeOffset: false, suppressSeconds: true, suppressMilliseconds: true })).toBe(expected)
})
