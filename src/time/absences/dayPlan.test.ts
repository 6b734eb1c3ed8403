/*
 * Checks which days a period costs and how much they add up to, using fixed dates and a small list
 * of holidays. Each row of the table goes through `planDays`, and its result is compared twice: as
 * a short text of days and slots, and as a sum of amounts. `daysFromTo` is also tested directly
 * for a leap day.
 */
import { describe, expect, test } from 'vitest'
import { vacationDaySlots } from '../../data/absences.ts'
import { daysFromTo, isWeekend, planDays } from './dayPlan.ts'

const whole = { startsAtNoon: false, endsAtNoon: false }
const halves = { startsAtNoon: true, endsAtNoon: true }
/**
 * Both are Fridays, so only the holiday list can make them free, not the weekend rule.
 */
const holidays = ['2026-12-25', '2027-01-01']
const isFree = (day: string) => isWeekend(day) || holidays.includes(day)
const marks = { 'full-day': '', 'first-half': ' morning', 'second-half': ' afternoon' }

// In the row from 25 to 29 December, the holiday and the weekend drop out first. The halves then
// fall on 28 and 29 and add up to 1. The last three rows expect an empty plan instead of an error.
test.each([
  ['a week', '2026-03-02', '2026-03-08', whole, '02, 03, 04, 05, 06', 5],
  [
    'a week that begins at noon and ends at noon',
    '2026-03-02',
    '2026-03-06',
    halves,
    '02 afternoon, 03, 04, 05, 06 morning',
    4,
  ],
  [
    'half days apply to the first and last working day',
    '2026-12-25',
    '2026-12-29',
    halves,
    '28 afternoon, 29 morning',
    1,
  ],
  ['a morning', '2026-03-02', '2026-03-02', { ...whole, endsAtNoon: true }, '02 morning', 0.5],
  ['an afternoon', '2026-03-02', '2026-03-02', { ...whole, startsAtNoon: true }, '02 afternoon', 0.5],
  ['a weekend', '2026-03-07', '2026-03-08', whole, '', 0],
  ['over the turn of the year', '2026-12-30', '2027-01-04', whole, '30, 31, 04', 3],
  ['across a change to daylight saving time', '2026-03-27', '2026-03-30', whole, '27, 30', 2],
  ['an end before the start', '2026-03-06', '2026-03-02', whole, '', 0],
  ['an incomplete date', '2026-03-06', 'Invalid DateTime', whole, '', 0],
  ['a mistyped century', '2026-03-06', '2206-03-09', whole, '', 0],
])('%s', (_, start, end, options, expected, amount) => {
  const days = planDays({ start, end, ...options }, isFree)
  // `slice(8)` leaves the day of the month, so 2026-03-02 with the slot `second-half` becomes "02
  // afternoon".
  expect(days.map(({ day, slot }) => day.slice(8) + marks[slot]).join(', ')).toBe(expected)
  expect(days.reduce((sum, { slot }) => sum + vacationDaySlots[slot].amount, 0)).toBe(amount)
})

describe('lists consecutive days', () => {
  test('including 29 February', () => {
    expect(daysFromTo('2028-02-28', '2028-03-01')).toEqual(['2028-02-28', '2028-02-29', '2028-03-01'])
  })
})
