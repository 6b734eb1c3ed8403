import { DateTime } from 'luxon'
import {
  type CSSProperties,
  memo,
  type PointerEvent,
  type ReactNode,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { t, useLanguage } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useResizeObserver } from '../useResizeObserver.ts'
import { keyOfPerson, useKit } from './kit.ts'
import { onDays, onHours } from './pieces.ts'
import css from './Scheduler.module.css'
import { type Arrangement, hasHours, hasPeople, type Piece, type SchedulerEvent, type SchedulerProps } from './types.ts'

/**
 * Events on days, to be moved, resized and drawn. The calendar kit places the cards, React fills them.
 */
export function Scheduler<E extends SchedulerEvent>(props: SchedulerProps<E>) {
  // The kit would keep what it was told for the arrangement before.
  return <Arranged key={`${props.arrangement} ${useLanguage()}`} {...props} />
}

function Arranged<E extends SchedulerEvent>(props: SchedulerProps<E>) {
  const { arrangement, from, to, events, people = [], workDay, renderEvent, renderPerson } = props
  const room = useRoom(arrangement, from, to)
  const pieces = useMemo(
    () =>
      hasHours(arrangement)
        ? onHours(events)
        : onDays(events, { from, to, byPerson: hasPeople(arrangement), room: room.pieces }),
    [arrangement, events, from, to, room.pieces],
  )
  const [contents] = useState(() => new Map<string, HTMLElement>())
  const latest = useLatest(props)
  useKit(room.box, contents, pieces, props)
  const hours = (time: string) => DateTime.fromISO(time).diff(DateTime.fromISO('00:00')).as('hours')
  return (
    <div
      className={css.scheduler}
      data-arrangement={arrangement}
      style={{ '--work-start': hours(workDay.start), '--work-end': hours(workDay.end) } as CSSProperties}
    >
      <div ref={room.box} className={css.kit} />
      {/* The kit takes the filled elements out of here. */}
      <div hidden>
        {pieces.map((piece) => (
          <Content key={piece.id} contents={contents} piece={piece} latest={latest} render={renderEvent} />
        ))}
        {people.map(({ id }) => (
          <div key={id}>
            <div ref={keep(contents, keyOfPerson(id))} className={css.person}>
              {renderPerson?.(id)}
            </div>
          </div>
        ))}
      </div>
    </div>
  )
}

const keep = (contents: Map<string, HTMLElement>, id: string) => (element: HTMLElement | null) => {
  if (!element) return
  contents.set(id, element)
  return () => void contents.delete(id)
}

interface ContentProps<E extends SchedulerEvent> {
  contents: Map<string, HTMLElement>
  piece: Piece<E>
  latest: { readonly current: SchedulerProps<E> }
  render: (event: E) => ReactNode
}

/** What a piece shows. React owns the outer element, so it can remove it wherever the kit has put the inner one. */
const Content = memo(
  function Content<E extends SchedulerEvent>({ contents, piece, latest, render }: ContentProps<E>) {
    const { id, event, hidden } = piece
    const hover = (isOver: boolean) => (pointer: PointerEvent<HTMLElement>) =>
      latest.current.onHover?.(isOver ? event : undefined, pointer.currentTarget)
    return (
      <div>
        <button
          ref={useMemo(() => keep(contents, id), [contents, id])}
          type="button"
          className={css.content}
          onClick={({ currentTarget }) =>
            event ? latest.current.onOpen(event, currentTarget) : latest.current.onOpenMore(hidden, currentTarget)
          }
          onPointerEnter={hover(true)}
          onPointerLeave={hover(false)}
        >
          {event ? (
            render(event)
          ) : (
            <span className={css.more}>+{t('COMMON.COUNT_MORE', { count: hidden.length })}</span>
          )}
        </button>
      </div>
    )
  },
  (before, now) => before.render === now.render && isEqual(contentOf(before), contentOf(now)),
) as <E extends SchedulerEvent>(props: ContentProps<E>) => ReactNode

/** Dates are objects, new in every answer. */
const contentOf = <E extends SchedulerEvent>({ piece: { event, hidden } }: ContentProps<E>) =>
  [event ?? hidden].flat().map((shown) => ({ ...shown, start: +shown.start, end: +shown.end }))

/** How many cards a day of a month has room for; the rest stands behind "+2". */
function useRoom(arrangement: Arrangement, from: DateTime, to: DateTime) {
  const box = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState(window.innerHeight)
  useLayoutEffect(() => setHeight(box.current!.clientHeight), [])
  useResizeObserver(box, ({ contentRect }) => setHeight(Math.floor(contentRect.height)))
  const weeks = Math.round(to.diff(from, 'weeks').weeks)
  const inMonth = Math.floor((height - remToPx(HEAD)) / weeks / remToPx(LINE) - 1.25)
  const pieces = arrangement === 'month' ? Math.max(inMonth, 1) : arrangement.startsWith('month') ? 4 : undefined
  return { box, pieces }
}
/** In rem: the names of the weekdays, and a card of one line with the gap below it. */
const HEAD = 2
const LINE = 1.625
