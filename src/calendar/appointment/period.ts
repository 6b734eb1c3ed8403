import { DateTime } from 'luxon'
import { DateFormat } from '../../i18n/dates.ts'
import type { FieldEffect } from '../../masks/fieldEffects.ts'
import type { ValuesOf } from '../../masks/values.ts'

type Values = ValuesOf<'appointment'>

export const readMoment = (text: unknown) => DateTime.fromISO(String(text ?? ''))
export const writeMoment = (moment: DateTime) => moment.toFormat(DateFormat.DEFAULT)

/** A quarter of an hour before it begins; of a whole day the afternoon before. */
export function defaultReminder({ startDate, isWholeDay }: Values) {
  const start = readMoment(startDate)
  if (!start.isValid) return undefined
  return writeMoment(
    isWholeDay ? start.startOf('day').minus({ days: 1 }).set({ hour: 13 }) : start.minus({ minutes: 15 }),
  )
}

const withReminder = (values: Values): Values => {
  const remindDate = values.remind && defaultReminder(values)
  return remindDate ? { remindDate } : {}
}

/**
 * No appointment ends before it begins: the side that was not set follows to the other's day, and as far as it must
 * beyond its own time of day.
 */
const coupled =
  (set: 'startDate' | 'endDate', other: 'startDate' | 'endDate'): FieldEffect<'appointment'> =>
  (_value, _previous, { values }) => {
    const [given, following] = [readMoment(values[set]), readMoment(values[other])]
    const sign = set === 'startDate' ? 1 : -1
    const isBehind = (moment: DateTime) => sign * (moment.toMillis() - given.toMillis()) < 0
    if (!isBehind(following)) return withReminder(values)
    const { year, month, day } = given
    const sameDay = following.set({ year, month, day })
    const moved = { [other]: writeMoment(isBehind(sameDay) ? given : sameDay) }
    return { ...moved, ...withReminder({ ...values, ...moved }) }
  }

export const startAndEnd = { startDate: coupled('startDate', 'endDate'), endDate: coupled('endDate', 'startDate') }
