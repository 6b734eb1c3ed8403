import type { DateTime } from 'luxon'
import type { Period, SchedulerEvent } from './types.ts'

/** The dates of all days in a period. */
export function daysBetween({ start, end }: Period): DateTime[] {
  const days: DateTime[] = []
  for (let day = start.startOf('day'); day < end; day = day.plus({ days: 1 })) days.push(day)
  return days
}

/** The days of an event. One that ends before it starts still has its first day. */
export const daysOf = ({ start, end }: Period) => daysBetween({ start, end: end > start ? end : start.plus(1) })

/** The key of a calendar cell: a day and, if people have separate cells, a person. */
export const placeOf = (date: string, personId = '') => `${date} ${personId}`

/** Groups events by cell and keeps their order. An event over several days is in several cells. */
export function eventsByPlace<E extends SchedulerEvent>(
  events: readonly E[],
  { start, end }: Period,
  byPerson: boolean,
) {
  const places = new Map<string, E[]>()
  for (const event of events) {
    // Skips events outside the period: some end exactly at its start, and those of the previous period stay until the
    // server answers.
    if (event.start >= end || (event.start < start && event.end <= start)) continue
    const shown = { start: event.start < start ? start : event.start, end: event.end < end ? event.end : end }
    for (const day of daysOf(shown)) {
      const place = placeOf(day.toISODate()!, byPerson ? event.personId : undefined)
      const others = places.get(place)
      if (others) others.push(event)
      else places.set(place, [event])
    }
  }
  return places
}
