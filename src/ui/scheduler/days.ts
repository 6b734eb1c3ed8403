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

/** Sorts events of whole days first, then by start. */
export const byTime = (one: SchedulerEvent, other: SchedulerEvent) =>
  Number(other.isWholeDay) - Number(one.isWholeDay) || +one.start - +other.start || Number(one.id) - Number(other.id)

/** The key of a calendar cell: a day and, if people have separate cells, a person. */
export const placeOf = (date: string, personId = '') => `${date} ${personId}`

/** Groups events by cell and keeps their order. An event over several days is in several cells. */
export function eventsByPlace<E extends SchedulerEvent>(
  events: readonly E[],
  { start, end }: Period,
  byPerson: boolean,
) {
  const days = daysBetween({ start, end }).map((day) => ({
    date: day.toISODate()!,
    start: +day,
    end: +day.plus({ days: 1 }),
  }))
  const places = new Map<string, E[]>()
  for (const event of events) {
    const begin = +event.start
    // One that ends before it starts still has its first day.
    const finish = Math.max(+event.end, begin + 1)
    for (const day of days) {
      if (begin >= day.end || finish <= day.start) continue
      const place = placeOf(day.date, byPerson ? event.personId : undefined)
      const others = places.get(place)
      if (others) others.push(event)
      else places.set(place, [event])
    }
  }
  return places
}
