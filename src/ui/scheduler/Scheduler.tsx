import {
  createCalendar,
  DayGrid,
  destroyCalendar,
  Interaction,
  type Calendar as Kit,
  ResourceTimeGrid,
  ResourceTimeline,
  TimeGrid,
} from '@event-calendar/core'
import '@event-calendar/core/index.css'
import { DateTime } from 'luxon'
import { type CSSProperties, memo, type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { language, t, useLanguage } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useResizeObserver } from '../useResizeObserver.ts'
import { onDays, onHours, type Piece, type SchedulerEvent } from './pieces.ts'
import css from './Scheduler.module.css'

/** A day has a scale of hours; a week and a month list what happens on each day. */
const arrangements = {
  day: { view: 'timeGridDay' },
  dayByColumns: { view: 'resourceTimeGridDay' },
  week: { view: 'resourceTimelineWeek', slotDuration: { days: 1 } },
  weekByColumns: { view: 'resourceTimeGridWeek', columnWidth: 'minmax(7rem, 1fr)' },
  weekByRows: { view: 'resourceTimelineWeek', slotDuration: { days: 1 } },
  month: { view: 'dayGridMonth', dayHeaderFormat: (day: Date) => written(day, 'ccc') },
  monthByColumns: { view: 'resourceTimeGridWeek', duration: { months: 1 }, columnWidth: '7rem' },
  monthByRows: { view: 'resourceTimelineMonth', columnWidth: 'minmax(5rem, 1fr)' },
} satisfies Record<string, Kit.Options>
export type Arrangement = keyof typeof arrangements

const hasHours = (arrangement: Arrangement) => arrangement.startsWith('day')
const hasPeople = (arrangement: Arrangement) => arrangement.includes('By')

export interface DrawnPeriod {
  start: DateTime
  /** The first moment after it. */
  end: DateTime
  /** Drawn on days, not on a scale of hours. */
  isOnDays: boolean
  personId?: string
}

export interface SchedulerProps<E extends SchedulerEvent> {
  arrangement: Arrangement
  /** The days that are shown, up to the first that is not; the weeks of a month are whole. */
  from: DateTime
  to: DateTime
  hidesWeekend?: boolean
  /** Days without work, besides the weekends: 2026-12-25. */
  freeDays?: readonly string[]
  /** The hours of work: 08:00 to 17:00. */
  workDay: { start: string; end: string }
  /** In the order in which a day lists them. */
  events: readonly E[]
  /** Must stay the same function for as long as cards look the same. */
  renderEvent: (event: E) => ReactNode
  people?: readonly { id: string }[]
  renderPerson?: (personId: string) => ReactNode
  /** Answers whether it was taken; a refused move is put back. */
  onMove?: (event: E, to: Pick<DrawnPeriod, 'start' | 'end'>) => Promise<boolean>
  onOpen: (event: E, element: HTMLElement) => void
  /** Somebody wants to see the events of a day for which there was no room. */
  onOpenMore: (events: readonly E[], element: HTMLElement) => void
  /** The pointer has come to an event, or left it. */
  onHover?: (event: E | undefined, element: HTMLElement) => void
  /** Somebody has clicked on free space, or drawn a period there. */
  onDraw?: (period: DrawnPeriod) => void
}

/**
 * Events on days, to be moved, resized and drawn. Only this file knows the calendar kit: it places the cards, React
 * fills them.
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
          <Content key={piece.id} id={piece.id} contents={contents} piece={piece} render={renderEvent} />
        ))}
        {people.map(({ id }) => (
          <div key={id}>
            <div ref={keep(contents, personKey(id))} className={css.person}>
              {renderPerson?.(id)}
            </div>
          </div>
        ))}
      </div>
    </div>
  )
}

const personKey = (id: unknown) => `person ${id}`
const keep = (contents: Map<string, HTMLElement>, id: string) => (element: HTMLElement | null) => {
  if (!element) return
  contents.set(id, element)
  return () => void contents.delete(id)
}

interface ContentProps<E extends SchedulerEvent> {
  id: string
  contents: Map<string, HTMLElement>
  piece: Piece<E>
  render: (event: E) => ReactNode
}

/** What a piece shows. React owns the outer element, so it can remove it wherever the kit has put the inner one. */
const Content = memo(
  function Content<E extends SchedulerEvent>({ id, contents, piece: { event, hidden }, render }: ContentProps<E>) {
    return (
      <div>
        <div ref={useMemo(() => keep(contents, id), [contents, id])} className={css.content}>
          {event ? (
            render(event)
          ) : (
            <span className={css.more}>+{t('COMMON.COUNT_MORE', { count: hidden.length })}</span>
          )}
        </div>
      </div>
    )
  },
  (before, now) => before.render === now.render && isEqual(contentOf(before), contentOf(now)),
) as <E extends SchedulerEvent>(props: ContentProps<E>) => ReactNode

function contentOf<E extends SchedulerEvent>({ piece: { event, hidden } }: ContentProps<E>) {
  return event ? { ...event, start: +event.start, end: +event.end } : hidden.length
}

/** How many cards a day of a month has room for. Laying out more than can be seen would only take time. */
function useRoom(arrangement: Arrangement, from: DateTime, to: DateTime) {
  const box = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState(0)
  useResizeObserver(box, ({ contentRect }) => setHeight(Math.floor(contentRect.height)))
  const weeks = Math.round(to.diff(from, 'weeks').weeks)
  const inMonth = Math.floor((height - remToPx(HEAD)) / weeks / remToPx(LINE) - 1.25)
  const pieces = arrangement === 'month' ? Math.max(inMonth, 1) : arrangement.startsWith('month') ? 4 : undefined
  return { box, pieces }
}
/** In rem: the names of the weekdays, and a card of one line with the gap below it. */
const HEAD = 2
const LINE = 1.625
const HOUR = 3.9

/** Creates the kit's calendar in the box and tells it what has changed, and no more. */
function useKit<E extends SchedulerEvent>(
  box: { current: HTMLDivElement | null },
  contents: Map<string, HTMLElement>,
  pieces: readonly Piece<E>[],
  props: SchedulerProps<E>,
) {
  const kit = useRef<Kit>(undefined)
  const latest = useLatest({ ...props, pieces })
  const options = optionsOf(props)
  const shownOptions = useRef(options)
  const shownPieces = useRef<Inputs>(new Map())
  const shownEvents = useRef(props.events)
  /** Moved by hand: whether they stay where they were put, only the next answer of the server says. */
  const moved = useRef(new Set<string>())
  /** What colleagues change waits while somebody drags: the kit would drop what he holds. */
  const isHeld = useRef(false)

  const update = useLatest(() => {
    if (!kit.current || isHeld.current) return
    for (const name of Object.keys(options) as (keyof Kit.Options)[])
      if (!isEqual(options[name], shownOptions.current[name])) kit.current.setOption(name, options[name] as never)
    shownOptions.current = options
    const wanted = inputsOf(pieces, props.arrangement)
    const isAnswered = props.events !== shownEvents.current
    changePieces(kit.current, shownPieces.current, wanted, isAnswered ? moved.current : undefined)
    shownPieces.current = wanted
    shownEvents.current = props.events
    if (isAnswered) moved.current.clear()
  })

  useLayoutEffect(() => {
    const { arrangement } = latest.current
    const find = ({ id }: Kit.Event) => latest.current.pieces.find((piece) => piece.id === String(id))
    const hold = () => {
      isHeld.current = true
    }
    const release = () => {
      isHeld.current = false
      update.current()
    }
    const move = async (info: Kit.EventDropInfo | Kit.EventResizeInfo, isResized = false) => {
      const piece = find(info.event)
      const to = piece && newPeriod(piece, info.event, isResized)
      const isTaken = to && (await latest.current.onMove?.(piece.event!, to))
      if (isTaken) moved.current.add(piece.id)
      else info.revert()
    }
    const draw = (start: Date, end: Date, allDay: boolean, resource?: Kit.Resource) =>
      latest.current.onDraw?.({
        start: DateTime.fromJSDate(start),
        end: DateTime.fromJSDate(end),
        isOnDays: allDay,
        personId: hasPeople(arrangement) && resource ? String(resource.id) : undefined,
      })
    shownPieces.current = inputsOf(latest.current.pieces, arrangement)
    const created = createCalendar(box.current!, [TimeGrid, DayGrid, ResourceTimeGrid, ResourceTimeline, Interaction], {
      ...fixed,
      ...arrangements[arrangement],
      ...shownOptions.current,
      events: [...shownPieces.current.values()],
      slotHeight: remToPx(HOUR) / 2,
      eventContent: ({ event }) => {
        const content = contents.get(String(event.id))
        if (!content) return { domNodes: [element('strong', css.drawn!, t('CALENDAR.NEW.EVENT.TITLE'))] }
        return { domNodes: [event.display === 'preview' ? content.cloneNode(true) : content] }
      },
      resourceLabelContent: ({ resource }) => ({ domNodes: [contents.get(personKey(resource.id)) ?? new Text()] }),
      eventClick: ({ event, el }) => {
        const piece = find(event)
        if (piece?.event) latest.current.onOpen(piece.event, el)
        else if (piece) latest.current.onOpenMore(piece.hidden, el)
      },
      eventMouseEnter: ({ event, el }) => latest.current.onHover?.(find(event)?.event, el),
      eventMouseLeave: ({ el }) => latest.current.onHover?.(undefined, el),
      // Whose event it is, its form says.
      dragConstraint: ({ newResource }) => !newResource,
      eventDragStart: hold,
      eventResizeStart: hold,
      // A refused place ends a drag without a drop.
      eventDragStop: () => void setTimeout(release),
      eventResizeStop: () => void setTimeout(release),
      eventDrop: (info) => void move(info),
      eventResize: (info) => void move(info, true),
      select: ({ start, end, allDay, resource }) => {
        draw(start, end, allDay, resource)
        created.unselect()
      },
      dateClick: ({ date, allDay, resource }) => {
        const end = DateTime.fromJSDate(date).plus(allDay ? { days: 1 } : { hours: 1 })
        draw(date, end.toJSDate(), allDay, resource)
      },
    })
    kit.current = created
    return () => {
      kit.current = undefined
      void destroyCalendar(created)
    }
  }, [box, contents, latest, update])

  useLayoutEffect(() => update.current())
}

const written = (day: Date, pattern: string) => DateTime.fromJSDate(day).setLocale(language()).toFormat(pattern)

const element = (tag: string, className: string, textContent: string) =>
  Object.assign(document.createElement(tag), { className, textContent })

const fixed: Kit.Options = {
  headerToolbar: { start: '', center: '', end: '' },
  height: '100%',
  firstDay: 1,
  nowIndicator: true,
  slotEventOverlap: false,
  eventGap: 4,
  snapDuration: '00:15',
  longPressDelay: 400,
  allDayContent: '',
  slotLabelFormat: (time) => written(time, 'H:mm'),
  dayHeaderFormat: (day) => ({ domNodes: [new Text(written(day, 'ccc')), element('b', '', String(day.getDate()))] }),
  dayHeaderAriaLabelFormat: (day) => written(day, 'cccc, d. MMMM'),
  dayCellFormat: (day) => ({ domNodes: [element('b', '', String(day.getDate()))] }),
  // The cards say it themselves.
  eventTimeFormat: () => '',
  eventOrder: (one, other) => +one.start - +other.start || orderOf(one) - orderOf(other),
}
const orderOf = ({ extendedProps }: Kit.Event) => extendedProps.order as number

/** What can change while an arrangement stays. */
function optionsOf<E extends SchedulerEvent>(props: SchedulerProps<E>): Kit.Options {
  const { arrangement, from, to, hidesWeekend, freeDays = [], workDay, people = [], onDraw } = props
  const isMonth = arrangement.startsWith('month')
  return {
    // The middle of a month's weeks lies in that month.
    date: wallClock(isMonth ? from.plus({ days: to.diff(from, 'days').days / 2 }) : from),
    hiddenDays: hidesWeekend ? [0, 6] : [],
    highlightedDates: [...freeDays],
    selectable: !!onDraw,
    scrollTime: hasHours(arrangement) ? `${Math.max(0, Number.parseInt(workDay.start, 10) - 1)}:00` : '0:00',
    resources: hasPeople(arrangement) ? people.map(({ id }) => ({ id })) : [{ id: EVERYBODY }],
  }
}

/** Where people have no rows of their own, there is one for all. */
const EVERYBODY = 'everybody'

type Inputs = ReadonlyMap<string, Kit.EventInput>

const inputsOf = <E extends SchedulerEvent>(pieces: readonly Piece<E>[], arrangement: Arrangement): Inputs =>
  new Map(pieces.map((piece) => [piece.id, inputOf(piece, arrangement)]))

const inputOf = <E extends SchedulerEvent>(piece: Piece<E>, arrangement: Arrangement): Kit.EventInput => ({
  id: piece.id,
  start: wallClock(piece.start),
  end: wallClock(piece.end),
  allDay: piece.isWholeDay,
  resourceIds: hasPeople(arrangement) ? (piece.personId ?? []) : EVERYBODY,
  // The kit ignores one switch for both.
  startEditable: piece.isMovable,
  durationEditable: piece.isResizable,
  extendedProps: { order: piece.order },
})

/** The kit shifts dates by today's offset from UTC, which is wrong on the other side of a clock change. */
const wallClock = (date: DateTime) => date.toFormat("yyyy-MM-dd'T'HH:mm:ss")

function changePieces(kit: Kit, before: Inputs, now: Inputs, moved?: ReadonlySet<string>) {
  const gone = [...before.keys()].filter((id) => !now.has(id))
  const changed = [...now.values()].filter((piece) => {
    const id = String(piece.id)
    return moved?.has(id) || !isEqual(piece, before.get(id))
  })
  // The kit looks for each of them among all.
  if (gone.length + changed.length > 20) return void kit.setOption('events', [...now.values()])
  for (const id of gone) kit.removeEventById(id)
  for (const piece of changed) {
    if (before.has(String(piece.id))) kit.updateEvent(piece)
    else kit.addEvent(piece)
  }
}

/** The event's new times. Moved by days, it keeps its hours, also when the clocks change in between. */
function newPeriod<E extends SchedulerEvent>(
  { event, ...piece }: Piece<E>,
  { start, end }: Kit.Event,
  isResized: boolean,
) {
  if (!event) return undefined
  const now = { start: DateTime.fromJSDate(start), end: DateTime.fromJSDate(end) }
  if (piece.isWholeDay === event.isWholeDay && +piece.start === +event.start && +piece.end === +event.end) return now
  const by = (from: DateTime, to: DateTime) => ({ days: Math.round(to.diff(from, 'days').days) })
  return isResized
    ? { start: event.start, end: event.end.plus(by(piece.end, now.end)) }
    : { start: event.start.plus(by(piece.start, now.start)), end: event.end.plus(by(piece.start, now.start)) }
}
