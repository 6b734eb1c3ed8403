import type { DateTime } from 'luxon'
import { readMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

type Values = Pick<
  ValuesOf<'timeTracking'>,
  'timeTrackingKind' | 'date' | 'startDateTime' | 'endDateTime' | 'pause' | 'amount'
>

/** A time of day on the day of another moment. */
export const onDayOf = (day: DateTime, time: DateTime) =>
  day.set({ hour: time.hour, minute: time.minute, second: 0, millisecond: 0 })

/** From one time to another without the break; nobody works the hour that the clocks leave out. */
export function netMinutes({ startDateTime, endDateTime, pause }: Omit<Values, 'timeTrackingKind'>) {
  const [start, end] = [startDateTime, endDateTime].map((text) => readMoment(text).startOf('minute')) as [
    DateTime,
    DateTime,
  ]
  return start.isValid && end.isValid ? end.diff(start).as('minutes') - Number(pause ?? 0) : 0
}

/** Whether an entry has a place on the clock. What a stopwatch has measured does, and an amount of hours has none. */
export const isOnClock = ({ timeTrackingKind, startDateTime, endDateTime }: Values) =>
  timeTrackingKind !== 'ANZAHL' && !!startDateTime && !!endDateTime

/** What an entry books, in hours. */
export const bookedHours = (values: Values) =>
  values.timeTrackingKind === 'VON_BIS' ? netMinutes(values) / 60 : Number(values.amount ?? 0)

/** The day on which an entry counts: 2026-12-23. */
export const bookedDay = ({ timeTrackingKind, startDateTime, date }: Values) =>
  timeTrackingKind === 'VON_BIS' ? readMoment(startDateTime).toISODate() : String(date ?? '').slice(0, 10)
