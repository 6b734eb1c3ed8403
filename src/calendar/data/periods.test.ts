/*
 * Checks the conversion of whole-day ends and the reminder of a moved appointment in a zone with
 * clock changes. Ends are converted there and back, and the move goes through changesOfMove
 * without a server.
 */
import { DateTime, Settings } from 'luxon'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { writeMoment } from '../../i18n/dates.ts'
import { changesOfMove } from './appointments.ts'
import { getExclusiveEndDate, getInclusiveEndDate } from './periods.ts'

// Texts without an offset are read in the default zone, so it must be set before a test parses
// one. The tables hold texts because they are built before this hook runs.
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
  ['a default reminder', false, '2026-03-27T08:45', '2026-03-30T08:45'],
  ['the default reminder of a drawn appointment', false, '2026-03-27T08:30', '2026-03-30T08:30'],
  ['the default reminder of a whole day', true, '2026-03-26T13:00', '2026-03-29T13:00'],
  ['a reminder that the user has set', false, '2026-03-26T18:00', '2026-03-29T18:00'],
])('moving an appointment across a clock change treats %s as in the form', (_, isWholeDay, remindDate, expected) => {
  // Berlin loses an hour on 29 March 2026, so the start moves by 71 hours while its clock time
  // stays 09:00. The reminder must keep its clock time too.
  const [from, to] = isWholeDay ? ['2026-03-27', '2026-03-30'] : ['2026-03-27T09:00', '2026-03-30T09:00']
  const start = DateTime.fromISO(to)
  const card = { startDate: from, isWholeDay, remind: true, remindDate }
  // The dates are dropped, so the end does not matter here.
  const { startDate: _start, endDate: _end, ...others } = changesOfMove(card, { start, end: start })
  expect(others).toEqual(expected ? { remindDate: writeMoment(DateTime.fromISO(expected)) } : {})
})
