import { DateTime } from 'luxon'
import type { VacationDaySlot } from '../../data/absences.ts'

/** Days are ISO dates, such as 2026-03-29. */
export interface VacationPeriod {
  start: string
  end: string
  /** The person works on the morning of the first day. */
  startsAtNoon: boolean
  /** The person works on the afternoon of the last day. */
  endsAtNoon: boolean
}

export interface PlannedDay {
  day: string
  slot: VacationDaySlot
}

/** The days of a period; empty for invalid dates, a wrong order or more than a year. */
export function daysFromTo(start: string, end: string): string[] {
  const [first, last] = [start, end].map((day) => DateTime.fromISO(day, { zone: 'utc' })) as [DateTime, DateTime]
  const count = last.diff(first, 'days').days + 1
  if (!(count >= 1 && count <= 366)) return []
  return Array.from({ length: count }, (_, index) => first.plus({ days: index }).toISODate()!)
}

/** The vacation days that a period costs. Half days apply to the first and last day that is not free. */
export function planDays(
  { start, end, startsAtNoon, endsAtNoon }: VacationPeriod,
  isFree: (day: string) => boolean,
): PlannedDay[] {
  return daysFromTo(start, end)
    .filter((day) => !isFree(day))
    .map((day, index, { length }) => {
      if (startsAtNoon && index === 0) return { day, slot: 'second-half' }
      if (endsAtNoon && index === length - 1) return { day, slot: 'first-half' }
      return { day, slot: 'full-day' }
    })
}

export const isWeekend = (day: string) => DateTime.fromISO(day).weekday > 5

/** All days of the weeks that a month touches. */
export const daysOfMonthPage = (month: DateTime) =>
  daysFromTo(month.startOf('month').startOf('week').toISODate()!, month.endOf('month').endOf('week').toISODate()!)
