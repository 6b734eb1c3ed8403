import type { DateTime } from 'luxon'
import type { Piece, SchedulerEvent } from './types.ts'

/** On a scale of hours an event is one piece. One that ends before it begins gets the least that can be seen. */
export const onHours = <E extends SchedulerEvent>(events: readonly E[]): Piece<E>[] =>
  events.map((event) => ({
    ...event,
    end: event.end > event.start ? event.end : event.start.plus({ minutes: 15 }),
    event,
    hidden: [],
    order: 0,
    isResizable: event.isMovable,
  }))

interface Days {
  from: DateTime
  to: DateTime
  /** Everybody has days of his own. */
  byPerson: boolean
  /** How many pieces there is room for on a day; what is left stands behind one last piece. */
  room?: number
}

/** Where each day lists what happens, an event has a piece on every one of its days. */
export function onDays<E extends SchedulerEvent>(
  events: readonly E[],
  { from, to, byPerson, room = Number.POSITIVE_INFINITY }: Days,
) {
  const places = new Map<string, Piece<E>[]>()
  for (const event of events) {
    const first = event.start.startOf('day')
    const last = event.end > event.start ? event.end.minus({ milliseconds: 1 }).startOf('day') : first
    for (let day = first > from ? first : from; day <= last && day < to; day = day.plus({ days: 1 })) {
      const place = `${day.toISODate()} ${byPerson ? event.personId : ''}`
      const pieces = places.get(place) ?? []
      places.set(place, pieces)
      const isFirst = +day === +first
      pieces.push({
        id: `${event.id} ${place}`,
        personId: event.personId,
        start: day,
        end: day.plus({ days: 1 }),
        isWholeDay: true,
        event,
        hidden: [],
        order: event.isWholeDay || !isFirst ? 0 : event.start.diff(day).milliseconds + 1,
        isMovable: event.isMovable,
        isResizable: event.isMovable && +day === +last,
      })
    }
  }
  return [...places].flatMap(([place, pieces]) => {
    if (pieces.length <= room) return pieces
    const sorted = pieces.toSorted((one, other) => one.order - other.order)
    const rest = sorted.splice(Math.max(room - 1, 0))
    const hidden = rest.flatMap(({ event }) => event ?? [])
    const last: Piece<E> = {
      ...rest[0]!,
      id: `more ${place}`,
      event: undefined,
      hidden,
      order: Number.POSITIVE_INFINITY,
      isMovable: false,
      isResizable: false,
    }
    return [...sorted, last]
  })
}
