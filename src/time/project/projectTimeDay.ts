import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { readMoment } from '../../i18n/dates.ts'
import type { RecordOf } from '../../model/fields.ts'
import type { TimeTrackerResult } from '../tracker/presence.ts'
import { isOnClock, onDayOf } from './bookedTime.ts'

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

/** An entry as a day lists it; its form loads the rest. */
export type ProjectTime = RecordOf<'timeTracking', typeof entryFields>

/** What somebody has booked on a day (2026-12-23). */
export function useTimeTrackingDay(day: string, userId: number | undefined) {
  const { data, pending, failed, refetch } = useDataProvider(
    {
      entity: 'timeTrackingOverviewItem',
      operationName: 'GetTimeTrackingOverview',
      data: dayFields,
      vars: { from: day, to: day, userCode: userId },
      live: ['timeTracking'],
    },
    userId === undefined,
  )
  // Those of another day or person stand in until the server has answered, and for longer if it cannot.
  const selected = data.find(({ date, user }) => String(date).startsWith(day) && (!user || user.id === userId))
  const entries = useMemo(() => [...(selected?.timeTrackingItems ?? [])].sort(byTime), [selected])
  return { entries, minutes: Number(selected?.trackedTime ?? 0), isKnown: !!selected, pending, failed, refetch }
}

const orderOf = ({ startDateTime, insertTime }: ProjectTime) => `${startDateTime ?? ''} ${insertTime ?? ''}`
const byTime = (one: ProjectTime, other: ProjectTime) => (orderOf(one) < orderOf(other) ? -1 : 1)

/** When the last entry with a time ended. */
function lastEnd(entries: readonly ProjectTime[]) {
  const ends = entries.filter(isOnClock).map(({ endDateTime }) => readMoment(endDateTime))
  return ends.length ? DateTime.max(...ends) : undefined
}

/** When the next entry of a day begins: after the last one, when its person came, or at the present time of day. */
export function suggestProjectTimeStart(
  day: DateTime,
  entries: readonly ProjectTime[],
  presence: Pick<TimeTrackerResult, 'presentSince'> | null,
  now: DateTime,
) {
  const end = lastEnd(entries)
  if (end && end > day.startOf('day')) return onDayOf(day, end)
  const { presentSince } = presence ?? {}
  return onDayOf(day, presentSince?.hasSame(day, 'day') ? presentSince : now)
}

/**
 * The time that somebody has spent since his last entry of today; without one since he came, or the last hour. An entry
 * that ends later than now is no beginning.
 */
export function timeSinceLastEntry(
  entries: readonly ProjectTime[],
  presence: Pick<TimeTrackerResult, 'presentSince' | 'state'> | null,
  now: DateTime,
) {
  const hourBefore = now.minus({ hours: 1 })
  const since = hourBefore.set({ minute: Math.floor(hourBefore.minute / 15) * 15 })
  const came = presence && presence.state !== 'initial' ? presence.presentSince : undefined
  // Who came yesterday has not worked on this ever since.
  const begin = lastEnd(entries) ?? (came?.hasSame(now, 'day') ? came : since)
  return { start: (begin > now ? since : begin).startOf('minute'), end: now.startOf('minute') }
}
