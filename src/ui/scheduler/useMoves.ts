import { useMemo, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { byTime } from './days.ts'
import type { Period, SchedulerEvent } from './types.ts'

interface Move {
  to: Period
  /** The earlier positions, which answers that are under way can still contain. */
  earlier: readonly Period[]
  /** Ends when the server has answered to this move and all before it. */
  answer?: Promise<boolean>
  isStored?: boolean
}

/**
 * Shows moved events in their new position at once, and until the server's data contain it. The user can move an event
 * again meanwhile: its moves are sent one after another. An event that has changed during the drag, for example by a
 * colleague, stays as it is.
 */
export function useMoves<E extends SchedulerEvent>(
  events: readonly E[],
  send: (event: E, to: Period) => Promise<boolean>,
) {
  const [moves, setMoves] = useState<ReadonlyMap<string, Move>>(new Map())
  const done = [...moves]
    .filter(([id, move]) =>
      isOver(
        move,
        events.find((event) => event.id === id),
      ),
    )
    .map(([id]) => id)
  if (done.length) setMoves(new Map([...moves].filter(([id]) => !done.includes(id))))

  const shown = useMemo(
    () =>
      moves.size
        ? events
            .map((event) => {
              const { start, end } = moves.get(event.id)?.to ?? event
              return isSamePeriod(event, { start, end }) ? event : { ...event, start, end }
            })
            .sort(byTime)
        : events,
    [events, moves],
  )
  const latest = useLatest({ moves, send, shown })

  const move = async (event: E, to: Period) => {
    const now = latest.current.shown.find(({ id }) => id === event.id)
    if (!now || !isSamePeriod(now, event))
      return void notify({ text: t(now ? 'CALENDAR.DRAG_AGAIN' : 'MASK.RECORD_NOT_FOUND'), variant: 'error' })
    const before = latest.current.moves.get(event.id)
    const own: Move = { to, earlier: [...(before?.earlier ?? []), { start: event.start, end: event.end }] }
    own.answer = (before?.answer ?? Promise.resolve(true)).then(() => latest.current.send(event, to))
    setMoves((all) => new Map(all).set(event.id, own))
    const isStored = await own.answer
    setMoves((all) => {
      // The user has moved the event again.
      if (all.get(event.id) !== own) return all
      const next = new Map(all)
      if (isStored) next.set(event.id, { ...own, isStored })
      else next.delete(event.id)
      return next
    })
  }
  return { shown, move }
}

/** Whether the server's data contain the move, or a colleague has moved or deleted the event since. */
function isOver({ to, earlier, isStored }: Move, event: Period | undefined) {
  if (!event) return true
  return isSamePeriod(event, to) ? isStored : !earlier.some((period) => isSamePeriod(event, period))
}

export const isSamePeriod = (one: Period, other: Period) => +one.start === +other.start && +one.end === +other.end

/** What a drag cannot change: the owner of an event, and whether it lasts all day. Both are changed in its form. */
export type Fixed = 'OWNER' | 'WHOLE_DAY'
export const tellStays = (what: Fixed) => notify({ text: t(`CALENDAR.${what}_STAYS`) })
