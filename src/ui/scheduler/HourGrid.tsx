import {
  createCalendar,
  destroyCalendar,
  Interaction,
  type Calendar as Kit,
  ResourceTimeGrid,
  TimeGrid,
} from '@event-calendar/core'
import '@event-calendar/core/index.css'
import { DateTime, Duration } from 'luxon'
import { type CSSProperties, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { t, useLanguage } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { Card } from './Card.tsx'
import css from './HourGrid.module.css'
import type { Period, SchedulerEvent, ShownProps } from './types.ts'
import { type Fixed, isSamePeriod, tellStays } from './useMoves.ts'

type Props<E extends SchedulerEvent> = ShownProps<E, 'day' | 'dayByColumns'>

/**
 * The calendar for one day with a time scale. Only this file uses the calendar library (the kit): it positions and
 * moves the cards, React draws their content.
 */
export function HourGrid<E extends SchedulerEvent>(props: Props<E>) {
  const { from, freeDays, workDay, events, people, renderEvent, renderButton, renderPerson } = props
  const locale = useLanguage()
  const latest = useLatest(props)
  const box = useRef<HTMLDivElement>(null)
  const [contents] = useState(() => new Map<string, HTMLElement>())
  useKit(box, contents, props)
  const hours = (time: string) => Duration.fromISOTime(time).as('hours')
  return (
    <div
      className={css.day}
      data-off={from.weekday > 5 || freeDays.includes(from.toISODate()!) || undefined}
      style={{ '--work-start': hours(workDay.start), '--work-end': hours(workDay.end) } as CSSProperties}
    >
      {props.arrangement === 'day' && <h2 className={css.head}>{from.setLocale(locale).toFormat('cccc')}</h2>}
      <div ref={box} className={css.kit} />
      {/* The kit moves the inner elements into its own layout. React keeps the outer ones, so that it can still remove them. */}
      <div hidden>
        {events.map((event) => (
          <div key={event.id}>
            <Card
              ref={keep(contents, event.id)}
              event={event}
              render={renderEvent}
              renderButton={renderButton}
              latest={latest}
            />
          </div>
        ))}
        {people.map(({ id }) => (
          <div key={id}>
            <div ref={keep(contents, keyOfPerson(id))} className={css.person}>
              {renderPerson(id)}
            </div>
          </div>
        ))}
      </div>
    </div>
  )
}

const keyOfPerson = (id: unknown) => `person ${id}`

const keep = (contents: Map<string, HTMLElement>, id: string) => (element: HTMLElement | null) => {
  if (element) contents.set(id, element)
}

/** Creates the kit's calendar and passes on only what has changed. */
function useKit<E extends SchedulerEvent>(
  box: { readonly current: HTMLDivElement | null },
  contents: ReadonlyMap<string, HTMLElement>,
  props: Props<E>,
) {
  const kit = useRef<Kit>(undefined)
  const latest = useLatest(props)
  const { arrangement, events } = props
  const inputs = useMemo(() => new Map(events.map((event) => [event.id, inputOf(event)])), [events])
  const options = optionsOf(props)
  const shown = useRef({ options, inputs })
  /** Events that the kit has moved itself, so that it may show them elsewhere than `inputs`. */
  const moved = useRef(new Set<string>())
  /** The event that the user is dragging. */
  const held = useRef<E>(undefined)
  /**
   * Changes wait until the user releases the pointer: the kit would cancel a drag, and another day or a new row would move
   * the hours below a new event that they are drawing.
   */
  const isPressed = useRef(false)

  const update = useLatest(() => {
    if (!kit.current || isPressed.current) return
    for (const name of Object.keys(options) as (keyof Kit.Options)[])
      if (!isEqual(options[name], shown.current.options[name])) kit.current.setOption(name, options[name] as never)
    if (inputs !== shown.current.inputs) {
      change(kit.current, shown.current.inputs, inputs, moved.current)
      moved.current.clear()
    }
    shown.current = { options, inputs }
  })

  useLayoutEffect(() => {
    const hold = ({ event }: { event: Kit.Event }) => {
      held.current = latest.current.events.find(({ id }) => id === String(event.id))
    }
    // A drag to a forbidden position ends without a drop event. A drop event would follow immediately.
    const release = () => {
      if (objection) tellStays(objection)
      objection = undefined
      created.setOption('dragScroll', true)
      setTimeout(() => {
        held.current = undefined
      })
    }
    const move = ({ event: { start, end } }: Pick<Kit.EventDropInfo, 'event'>, isStretched = false) => {
      const event = held.current
      if (!event) return
      moved.current.add(event.id)
      const period = periodOf(start, end)
      // A short event is drawn longer than it is. It keeps its length unless the user has drawn another end.
      if (!isStretched) period.end = period.end.minus(drawnEnd(event).diff(event.end))
      if (!isSamePeriod(event, period)) latest.current.onMove(event, period)
    }
    /** Why the dragged event cannot be dropped where the pointer is. */
    let objection: Fixed | undefined
    const draw = (period: Period, allDay: boolean, resource?: Kit.Resource) =>
      latest.current.onDraw?.({ ...period, isOnDays: allDay, personId: resource && String(resource.id) })

    const created = createCalendar(box.current!, [TimeGrid, ResourceTimeGrid, Interaction], {
      ...fixed,
      ...shown.current.options,
      view: arrangement === 'day' ? 'timeGridDay' : 'resourceTimeGridDay',
      events: [...shown.current.inputs.values()],
      slotHeight: remToPx(HOUR) / 2,
      eventContent: ({ event }) => {
        const content = contents.get(String(event.id))
        if (!content) return { domNodes: [drawnCard(latest.current.drawnTitle)] }
        return { domNodes: [event.display === 'preview' ? content.cloneNode(true) : content] }
      },
      resourceLabelContent: ({ resource }) => ({ domNodes: [contents.get(keyOfPerson(resource.id)) ?? new Text()] }),
      dragConstraint: ({ event, newResource, jsEvent }) => {
        // The kit also asks after scrolling, without a pointer event.
        const isOverHours = jsEvent ? hasHours(jsEvent as PointerEvent) : undefined
        if (newResource) objection = 'OWNER'
        else if (isOverHours !== undefined) objection = isOverHours === event.allDay ? 'WHOLE_DAY' : undefined
        // The row of whole days is at the edge of the hours, where the kit would scroll them.
        created.setOption('dragScroll', objection !== 'WHOLE_DAY')
        return !objection
      },
      eventDragStart: hold,
      eventResizeStart: hold,
      eventDragStop: release,
      eventResizeStop: release,
      eventDrop: (drop) => move(drop),
      eventResize: (stretch) => move(stretch, true),
      select: ({ start, end, allDay, resource, jsEvent }) => {
        suppressTap(jsEvent)
        draw(periodOf(start, end), allDay, resource)
        created.unselect()
      },
      dateClick: ({ date, allDay, resource, jsEvent }) => {
        suppressTap(jsEvent)
        const start = DateTime.fromJSDate(date)
        draw({ start, end: start.plus(allDay ? { days: 1 } : { hours: 1 }) }, allDay, resource)
      },
    })
    kit.current = created
    const listeners = new AbortController()
    const { signal } = listeners
    const press = ({ button }: PointerEvent) => {
      isPressed.current = button === 0
    }
    const letGo = () => {
      if (!isPressed.current) return
      // The kit reports the result of the gesture first.
      setTimeout(() => {
        isPressed.current = false
        update.current()
      })
    }
    /** The lower edge of a card is a grip that changes its end. A click on it opens the card, like elsewhere on the card. */
    const openBelowGrip = ({ target }: MouseEvent) => {
      const grip = (target as Element).closest('.ec-resizer')
      if (!held.current) grip?.closest('.ec-event')?.querySelector('button')?.click()
    }
    box.current!.addEventListener('click', openBelowGrip, { signal })
    box.current!.addEventListener('pointerdown', press, { capture: true, signal })
    for (const end of ['pointerup', 'pointercancel']) window.addEventListener(end, letGo, { signal })
    const mending = new MutationObserver(() => mendRoles(box.current!))
    mending.observe(box.current!, { childList: true, subtree: true })
    return () => {
      mending.disconnect()
      listeners.abort()
      isPressed.current = false
      kit.current = undefined
      void destroyCalendar(created)
    }
  }, [box, contents, latest, update, arrangement])

  useLayoutEffect(() => update.current())
}

/** The kit reports a tap before the browser does, whose click would hit the form that has opened below the finger. */
function suppressTap(release?: Kit.DomEvent) {
  if (!(release instanceof PointerEvent) || release.pointerType !== 'touch') return
  const stop = (touch: TouchEvent) => touch.preventDefault()
  window.addEventListener('touchend', stop, { capture: true, once: true, passive: false })
}

/** Whether the pointer is over the hours (true) or the row of whole days (false); undefined elsewhere. */
function hasHours({ clientX, clientY }: PointerEvent) {
  const place = document.elementFromPoint(clientX, clientY)
  return place?.closest('.ec-all-day') ? false : place?.closest('.ec-body') ? true : undefined
}

/** In spring, 2:00 to 3:00 does not exist: both ends are 3:00. The end moves on, so that the period keeps its length. */
function periodOf(from: Date, to: Date): Period {
  const [start, end] = [DateTime.fromJSDate(from), DateTime.fromJSDate(to)]
  return { start, end: end > start ? end : end.plus({ hours: 1 }) }
}

/** The kit declares itself a table, but its cards are not inside the rows. */
function mendRoles(box: HTMLElement) {
  for (const name of ['role', 'aria-colindex', 'aria-colspan'])
    for (const element of box.querySelectorAll(`:not(aside)[${name}]`)) element.removeAttribute(name)
  for (const element of box.querySelectorAll('aside')) element.role = 'none'
  // Makes the day scrollable with the keyboard, even without cards.
  for (const element of box.querySelectorAll<HTMLElement>('.ec-main')) element.tabIndex = 0
}

const drawnCard = (title = t('CALENDAR.NEW.EVENT.TITLE')) =>
  Object.assign(document.createElement('strong'), { className: css.drawn, textContent: title })

/** In rem. */
const HOUR = 3.9

const fixed: Kit.Options = {
  headerToolbar: { start: '', center: '', end: '' },
  height: '100%',
  nowIndicator: true,
  slotEventOverlap: false,
  snapDuration: '00:15',
  longPressDelay: 400,
  columnWidth: 'minmax(5.5rem, 1fr)',
  allDayContent: '',
  slotLabelFormat: (time) => DateTime.fromJSDate(time).toFormat('H:mm'),
  // The cards show the time themselves.
  eventTimeFormat: () => '',
}

/** The options that can change while a day is shown. */
const optionsOf = <E extends SchedulerEvent>({ from, workDay, people, onDraw }: Props<E>): Kit.Options => ({
  date: wallClock(from),
  selectable: !!onDraw,
  scrollTime: `${Math.max(0, Number.parseInt(workDay.start, 10) - 1)}:00`,
  resources: people.map(({ id }) => ({ id })),
})

/** The title of a card needs ten minutes. Events that begin in this time are drawn beside it. */
const drawnEnd = ({ start, end }: Period) => DateTime.max(end, start.plus({ minutes: 10 }))

const inputOf = ({ id, start, end, isWholeDay, personId, isMovable }: SchedulerEvent): Kit.EventInput => ({
  id,
  start: wallClock(start),
  end: wallClock(drawnEnd({ start, end })),
  allDay: isWholeDay,
  resourceIds: personId,
  // The kit ignores the common option for both.
  startEditable: isMovable,
  durationEditable: isMovable,
})

/**
 * Local time without an offset: the kit applies today's offset to all dates, which is wrong on the other side of a
 * clock change.
 */
const wallClock = (date: DateTime) => date.toFormat("yyyy-MM-dd'T'HH:mm:ss")

type Inputs = ReadonlyMap<string, Kit.EventInput>

/** Updates only the changed events, because the kit lays out every event that it receives. */
function change(kit: Kit, before: Inputs, now: Inputs, moved: ReadonlySet<string>) {
  for (const id of before.keys()) if (!now.has(id)) kit.removeEventById(id)
  for (const [id, event] of now) {
    if (!before.has(id)) kit.addEvent(event)
    else if (moved.has(id) || !isEqual(event, before.get(id))) kit.updateEvent(event)
  }
}
