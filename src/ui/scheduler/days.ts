import type { DateTime } from 'luxon'
import type { Period, SchedulerEvent } from './types.ts'

/** The dates of all days from one moment up to another. */
export function daysBetween({ start, end }: Period): DateTime[] {
  const days: DateTime[] = []
  for (let day = start.startOf('day'); day < end; day = day.plus({ days: 1 })) days.push(day)
  return days
}

/** An event that ends before it begins still takes place on the day on which it does. */
export const daysOf = ({ start, end }: Period) => daysBetween({ start, end: end > start ? end : start.plus(1) })

/** Where something stands: on a day and, where people have places of their own, with somebody. */
export const placeOf = (date: string, personId = '') => `${date} ${personId}`

/** What happens in each place, in the order of the events; what lasts several days stands on each of them. */
export function eventsByPlace<E extends SchedulerEvent>(
  events: readonly E[],
  { start, end }: Period,
  byPerson: boolean,
) {
  const places = new Map<string, E[]>()
  for (const event of events) {
    // One may end as the first day begins, and those of the period before stand in until the server has answered.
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
