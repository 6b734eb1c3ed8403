import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf, onDayOf, readMoment } from '../../i18n/dates.ts'
import type { RecordOf } from '../../model/fields.ts'
import type { TimeTrackerResult } from '../tracker/presence.ts'
import { isOnClock } from './bookedTime.ts'

const entryFields = {
  id: null,
  date: null,
  startDateTime: null,
  endDateTime: null,
  insertTime: null,
  timeTrackingKind: null,
  amount: null,
  comment: null,
  pause: null,
  customer: { id: null, name: null },
  project: { id: null, name: null, number: null },
  contract: { id: null, contractNumber: null, note: null },
  activityArticle: { id: null, name: null },
  ticket: { id: null, title: null, number: null },
} as const
const dayFields = { date: null, user: { id: null }, trackedTime: null, timeTrackingItems: [entryFields] } as const

/** An entry with the fields of the day view. Its form loads the others. */
export type ProjectTime = RecordOf<'timeTracking', typeof entryFields>

/** The entries of a person on a day, given as an ISO date. Changes reload them only if they are `live`. */
export function useTimeTrackingDay(day: string, userId: number | undefined, { live = true } = {}) {
  const { data, pending, failed, refetch } = useDataProvider({
    entity: 'timeTrackingOverviewItem',
    operationName: 'GetTimeTrackingOverview',
    data: dayFields,
    vars: { from: day, to: day, userCode: userId },
    live: live && ['timeTracking'],
    skip: userId === undefined,
  })
  // While the server has not answered, or after an error, `data` still hold the previous day or person.
  const selected = data.find(({ date, user }) => dayOf(date) === day && (!user || user.id === userId))
  const entries = useMemo(() => [...(selected?.timeTrackingItems ?? [])].sort(byTime), [selected])
  return { entries, minutes: Number(selected?.trackedTime ?? 0), isKnown: !!selected, pending, failed, refetch }
}

const orderOf = ({ startDateTime, insertTime }: ProjectTime) => `${startDateTime ?? ''} ${insertTime ?? ''}`
const byTime = (one: ProjectTime, other: ProjectTime) => (orderOf(one) < orderOf(other) ? -1 : 1)

/** The end of the last entry with times. */
function lastEnd(entries: readonly ProjectTime[]) {
  const ends = entries.filter(isOnClock).map(({ endDateTime }) => readMoment(endDateTime))
  return ends.length ? DateTime.max(...ends) : undefined
}

/**
 * The proposed start of the next entry: after the last one, else when the person came to work, else the current time of
 * day.
 */
export function suggestProjectTimeStart(
  day: DateTime,
  entries: readonly ProjectTime[],
  presence: Pick<TimeTrackerResult, 'presentSince'> | null,
  now: DateTime,
) {
  const end = lastEnd(entries)
  // An entry until midnight ends on the next day.
  if (end && end > day.startOf('day')) return onDayOf(day, DateTime.min(end, day.endOf('day')))
  const { presentSince } = presence ?? {}
  return onDayOf(day, presentSince?.hasSame(day, 'day') ? presentSince : now)
}

/**
 * The time since the person's last entry of today, else since they came to work, else the last hour. It is also the
 * last hour if the last entry ends in the future.
 */
export function timeSinceLastEntry(
  entries: readonly ProjectTime[],
  presence: Pick<TimeTrackerResult, 'presentSince' | 'state'> | null,
  now: DateTime,
) {
  const hourBefore = now.minus({ hours: 1 })
  const since = hourBefore.set({ minute: Math.floor(hourBefore.minute / 15) * 15 })
  const came = presence && presence.state !== 'initial' ? presence.presentSince : undefined
  // If the person has been present since yesterday, the last hour is proposed.
  const begin = lastEnd(entries) ?? (came?.hasSame(now, 'day') ? came : since)
  return { start: (begin > now ? since : begin).startOf('minute'), end: now.startOf('minute') }
}
