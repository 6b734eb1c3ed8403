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
import { useLayoutEffect, useRef } from 'react'
import { language, t } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import css from './Scheduler.module.css'
import { type Arrangement, hasHours, hasPeople, type Piece, type SchedulerEvent, type SchedulerProps } from './types.ts'

// All that is known of the calendar kit stands here.

/** How the kit lays out each arrangement. Where it has no list of days, its row for whole days is one. */
const views: Record<Arrangement, Kit.Options> = {
  day: { view: 'timeGridDay' },
  dayByColumns: { view: 'resourceTimeGridDay', columnWidth: 'minmax(5.5rem, 1fr)' },
  week: { view: 'resourceTimelineWeek', slotDuration: { days: 1 } },
  weekByColumns: { view: 'resourceTimeGridWeek', columnWidth: 'minmax(7rem, 1fr)' },
  weekByRows: { view: 'resourceTimelineWeek', slotDuration: { days: 1 } },
  month: { view: 'dayGridMonth', dayHeaderFormat: (day: Date) => written(day, 'ccc') },
  monthByColumns: { view: 'resourceTimeGridWeek', duration: { months: 1 }, columnWidth: '7rem' },
  monthByRows: { view: 'resourceTimelineMonth', columnWidth: 'minmax(5rem, 1fr)' },
}

/** Creates the kit's calendar in the box and tells it what has changed, and no more. */
export function useKit<E extends SchedulerEvent>(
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
  /** What somebody drags. Until he lets go, what colleagues change waits: the kit would take it from his hand. */
  const held = useRef<Piece<E>>(undefined)

  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)

  const update = useLatest(() => {
    if (!kit.current || held.current) return
    for (const name of Object.keys(options) as (keyof Kit.Options)[])
      if (!isEqual(options[name], shownOptions.current[name])) kit.current.setOption(name, options[name] as never)
    shownOptions.current = options
    const wanted = inputsOf(pieces, props.arrangement)
    const next = withFirstOf(wanted, shownPieces.current)
    const isAnswered = props.events !== shownEvents.current
    changePieces(kit.current, shownPieces.current, next, isAnswered ? moved.current : undefined)
    shownPieces.current = next
    clearTimeout(rest.current)
    if (next.size < wanted.size) rest.current = setTimeout(() => update.current())
    shownEvents.current = props.events
    if (isAnswered) moved.current.clear()
  })

  useLayoutEffect(() => {
    const { arrangement } = latest.current
    const hold = ({ event }: { event: Kit.Event }) => {
      held.current = latest.current.pieces.find(({ id }) => id === String(event.id))
    }
    // A refused place ends a drag without a drop; if there is one, it is told at once.
    const release = () =>
      void setTimeout(() => {
        held.current = undefined
        update.current()
      })
    const move = async (info: Kit.EventDropInfo | Kit.EventResizeInfo, isResized = false) => {
      const piece = held.current
      const to = piece?.event && newPeriod(piece, info.event, isResized)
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
    shownPieces.current = withFirstOf(inputsOf(latest.current.pieces, arrangement), new Map())
    const created = createCalendar(box.current!, [TimeGrid, DayGrid, ResourceTimeGrid, ResourceTimeline, Interaction], {
      ...fixed,
      ...views[arrangement],
      ...shownOptions.current,
      events: [...shownPieces.current.values()],
      slotHeight: remToPx(HOUR) / 2,
      eventContent: ({ event }) => {
        const content = contents.get(String(event.id))
        if (!content) return { domNodes: [element('strong', css.drawn!, t('CALENDAR.NEW.EVENT.TITLE'))] }
        return { domNodes: [event.display === 'preview' ? content.cloneNode(true) : content] }
      },
      resourceLabelContent: ({ resource }) => ({ domNodes: [contents.get(keyOfPerson(resource.id)) ?? new Text()] }),
      // Whose event it is, its form says.
      dragConstraint: ({ newResource }) => !newResource,
      eventDragStart: hold,
      eventResizeStart: hold,
      eventDragStop: release,
      eventResizeStop: release,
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
    const mending = new MutationObserver(() => mendRoles(box.current!))
    mending.observe(box.current!, { childList: true, subtree: true })
    return () => {
      mending.disconnect()
      clearTimeout(rest.current)
      kit.current = undefined
      void destroyCalendar(created)
    }
  }, [box, contents, latest, update])

  useLayoutEffect(() => update.current())
}

/** The kit calls itself a table, which it is not: its cards lie beside the rows. */
function mendRoles(box: HTMLElement) {
  for (const name of ['role', 'aria-colindex', 'aria-colspan'])
    for (const element of box.querySelectorAll(`:not(aside)[${name}]`)) element.removeAttribute(name)
  for (const element of box.querySelectorAll('aside')) element.role = 'none'
}

/** In rem. */
const HOUR = 3.9

export const keyOfPerson = (id: unknown) => `person ${id}`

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

/** As many as a screen shows at once. */
const BATCH = 80

/**
 * What is shown already, and a batch of what is new: the first events of each day, which are those in sight. So nobody
 * waits for the others.
 */
function withFirstOf(wanted: Inputs, shown: Inputs): Inputs {
  const orderOf = (id: string) => wanted.get(id)!.extendedProps!.order as number
  const added = [...wanted.keys()].filter((id) => !shown.has(id)).sort((one, other) => orderOf(one) - orderOf(other))
  const left = new Set(added.slice(BATCH))
  return left.size ? new Map([...wanted].filter(([id]) => !left.has(id))) : wanted
}

function changePieces(kit: Kit, before: Inputs, now: Inputs, moved?: ReadonlySet<string>) {
  const gone = [...before.keys()].filter((id) => !now.has(id))
  const isKnown = (piece: Kit.EventInput) => before.has(String(piece.id))
  const changed = [...now.values()].filter((piece) => {
    const id = String(piece.id)
    return moved?.has(id) || !isEqual(piece, before.get(id))
  })
  // Another week: nothing of what is shown stays.
  if (gone.length + changed.filter(isKnown).length > before.size / 2)
    return void kit.setOption('events', [...now.values()])
  for (const id of gone) kit.removeEventById(id)
  for (const piece of changed) {
    if (isKnown(piece)) kit.updateEvent(piece)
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
