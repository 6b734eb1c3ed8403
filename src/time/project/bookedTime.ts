import type { DateTime } from 'luxon'
import { onDayOf, readMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

type Values = Pick<
  ValuesOf<'timeTracking'>,
  'timeTrackingKind' | 'date' | 'startDateTime' | 'endDateTime' | 'pause' | 'amount'
>

/** The end of an entry on the day of its start. An end at midnight is the end of that day. */
export function endOnDayOf(start: DateTime, end: DateTime) {
  const moved = onDayOf(start, end)
  return +moved === +start.startOf('day') && start > moved ? moved.plus({ days: 1 }) : moved
}

/** The minutes between start and end without the break. `diff` accounts for daylight saving time. */
export function netMinutes({ startDateTime, endDateTime, pause }: Omit<Values, 'timeTrackingKind'>) {
  const [start, end] = [startDateTime, endDateTime].map((text) => readMoment(text).startOf('minute')) as [
    DateTime,
    DateTime,
  ]
  return start.isValid && end.isValid ? end.diff(start).as('minutes') - Number(pause ?? 0) : 0
}

/**
 * Returns the minutes of a typed break. If it is longer than the work, ten or more whole hours become minutes, because
 * "30" means half an hour. Any other such break stays: the user may enter the end of the work next.
 */
export function meantBreak(values: Omit<Values, 'timeTrackingKind'>): number {
  const typed = Number(values.pause ?? 0)
  const minutes = typed / 60
  const isInMinutes = netMinutes(values) < 0 && minutes >= 10 && Number.isInteger(minutes)
  return isInMinutes ? minutes : typed
}

/** Whether an entry has start and end times. Stopwatch entries do, amounts of hours do not. */
export const isOnClock = ({ timeTrackingKind, startDateTime, endDateTime }: Values) =>
  timeTrackingKind !== 'ANZAHL' && !!startDateTime && !!endDateTime

export const bookedHours = (values: Values) =>
  values.timeTrackingKind === 'VON_BIS' ? netMinutes(values) / 60 : Number(values.amount ?? 0)

/** The day that an entry counts for, as an ISO date. */
export const bookedDay = ({ timeTrackingKind, startDateTime, date }: Values) =>
  timeTrackingKind === 'VON_BIS' ? readMoment(startDateTime).toISODate() : String(date ?? '').slice(0, 10)
