import { DateTime } from 'luxon'
import { DateFormat } from '../../i18n/dates.ts'
import type { FieldEffect } from '../../masks/fieldEffects.ts'
import type { ValuesOf } from '../../masks/values.ts'

export const readMoment = (text: unknown) => DateTime.fromISO(String(text ?? ''))
export const writeMoment = (moment: DateTime) => moment.toFormat(DateFormat.DEFAULT)

/** A quarter of an hour before the start; for whole days at some hour of the day before. */
export function reminderFor({ startDate, isWholeDay }: ValuesOf<'appointment'>, hourOfDayBefore: number) {
  const start = readMoment(startDate)
  if (!start.isValid) return undefined
  return writeMoment(
    isWholeDay ? start.startOf('day').minus({ days: 1 }).set({ hour: hourOfDayBefore }) : start.minus({ minutes: 15 }),
  )
}

/**
 * No appointment ends before it begins: the side that was not set follows to the other's day, and beyond its own time
 * of day only as far as it must.
 */
const following =
  (set: 'startDate' | 'endDate', other: 'startDate' | 'endDate'): FieldEffect<'appointment'> =>
  (_value, _previous, { values }) => {
    const [given, now] = [readMoment(values[set]), readMoment(values[other])]
    const isWrong = (moment: DateTime) => (set === 'startDate' ? moment < given : moment > given)
    if (!isWrong(now)) return undefined
    const { year, month, day } = given
    const sameDay = now.set({ year, month, day })
    return { [other]: writeMoment(isWrong(sameDay) ? given : sameDay) }
  }

export const endFollows = following('startDate', 'endDate')
export const startFollows = following('endDate', 'startDate')
