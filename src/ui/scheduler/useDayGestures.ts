import { DateTime } from 'luxon'
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import { useLatest } from '../../lib/useLatest.ts'
import { daysOf } from './days.ts'
import type { Period, SchedulerEvent, ShownProps } from './types.ts'
import { isSamePeriod, tellStays } from './useMoves.ts'

/** A gesture on the days: moving an event, resizing it or drawing a new one. */
interface Gesture<E> {
  kind: 'move' | 'resize' | 'draw'
  /** The event as it was when the gesture started, even if another user changes it meanwhile. */
  event?: E
  personId?: string
  /** The resulting period. */
  period: Period
}

/** In pixels and ms. Anything shorter is a click or a scroll. */
const LEAST_DISTANCE = 5
const LONG_PRESS = 400
/** The distance from the edge at which the days start to scroll, in pixels. */
const EDGE = 40

/**
 * Lets the user drag events from day to day within the cells of one person, and draw new ones. On touch screens a drag
 * starts with a long press, so that scrolling still works. The result is shown day by day during the gesture.
 */
export function useDayGestures<E extends SchedulerEvent>(
  props: Pick<ShownProps<E, unknown>, 'events' | 'onMove' | 'onDraw'>,
) {
  const latest = useLatest(props)
  const [gesture, setGesture] = useState<Gesture<E>>()
  const end = useRef<() => void>(undefined)
  useEffect(() => () => end.current?.(), [])

  const begin = (down: PointerEvent<HTMLElement>) => {
    const target = down.target as HTMLElement
    const from = placeAt(target)
    const id = target.closest<HTMLElement>('[data-event]')?.dataset.event
    const event = latest.current.events.find((one) => one.id === id)
    const isPossible = id ? event?.isMovable : latest.current.onDraw
    if (!from || !isPossible || down.button !== 0) return
    const kind = !event ? 'draw' : target.closest('[data-grip]') ? 'resize' : 'move'
    const isFinger = down.pointerType === 'touch'
    // On touch screens, dragging a free day scrolls and a tap on it is a click.
    if (isFinger && kind === 'draw') return

    const scroller = down.currentTarget
    let current: Gesture<E> | undefined
    let last: string | undefined
    let isOverOther = false
    const show = (day: string) => {
      if (day === last) return
      last = day
      current = { kind, event, personId: from.personId, period: periodOf(kind, event, from.day, day) }
      setGesture(current)
    }
    const timer = isFinger ? setTimeout(() => show(from.day), LONG_PRESS) : undefined
    const move = ({ clientX, clientY }: globalThis.PointerEvent) => {
      const isFar = Math.hypot(clientX - down.clientX, clientY - down.clientY) >= LEAST_DISTANCE
      if (!current && !isFar) return
      if (!current && isFinger) return stop()
      scrollAtEdge(scroller, clientX, clientY)
      const to = placeAt(document.elementFromPoint(clientX, clientY))
      isOverOther = !!to && kind === 'move' && to.personId !== from.personId
      if (to && to.personId === from.personId && scroller.contains(to.element)) show(to.day)
      // Over the days of another person, the event returns to its old position: only its form can change the owner.
      else if (!current || (to && kind === 'move')) show(from.day)
    }
    const drop = () => {
      const done = current
      stop()
      if (!done) return
      suppressClick()
      finish(done)
      if (isOverOther) tellStays('OWNER')
    }
    const cancel = () => {
      stop()
      setGesture(undefined)
    }
    const listeners = new AbortController()
    const stop = () => {
      clearTimeout(timer)
      listeners.abort()
    }
    const { signal } = listeners
    window.addEventListener('pointermove', move, { signal })
    window.addEventListener('pointerup', drop, { signal })
    window.addEventListener('pointercancel', cancel, { signal })
    window.addEventListener('keydown', ({ key }) => key === 'Escape' && cancel(), { signal })
    // During a drag, the page must not scroll and the browser must not open its context menu.
    window.addEventListener('touchmove', (touch) => current && touch.preventDefault(), { signal, passive: false })
    window.addEventListener('contextmenu', (menu) => current && menu.preventDefault(), { signal })
    end.current = stop
  }

  const finish = ({ event, personId, period }: Gesture<E>) => {
    const { onDraw, onMove } = latest.current
    setGesture(undefined)
    if (!event) onDraw?.({ ...period, isOnDays: true, personId })
    else if (!isSamePeriod(event, period)) onMove(event, period)
  }

  const click = ({ target }: MouseEvent<HTMLElement>) => {
    const place = placeAt(target as HTMLElement)
    if (!place || (target as HTMLElement).closest('li')) return
    const { day, personId } = place
    latest.current.onDraw?.({ ...periodOf('draw', undefined, day, day), isOnDays: true, personId })
  }
  return { gesture, handlers: { onPointerDown: begin, onClick: click } }
}

function placeAt(element: Element | null) {
  const found = element?.closest<HTMLElement>('[data-day]')
  return found && { element: found, day: found.dataset.day!, personId: found.dataset.person }
}

/** An event that moves by days keeps its local time, even across a clock change. */
function periodOf(kind: Gesture<unknown>['kind'], event: Period | undefined, from: string, to: string): Period {
  const [first, last] = [DateTime.fromISO(from), DateTime.fromISO(to)]
  if (!event) {
    const [start, end] = first < last ? [first, last] : [last, first]
    return { start, end: end.plus({ days: 1 }) }
  }
  const by = { days: Math.round(last.diff(first, 'days').days) }
  if (kind === 'move') return { start: event.start.plus(by), end: event.end.plus(by) }
  const shortest = 1 - daysOf(event).length
  return { start: event.start, end: event.end.plus({ days: Math.max(by.days, shortest) }) }
}

function scrollAtEdge(scroller: HTMLElement, x: number, y: number) {
  const { left, right, top, bottom } = scroller.getBoundingClientRect()
  const beyond = (at: number, start: number, end: number) =>
    Math.min(0, at - start - EDGE) + Math.max(0, at - end + EDGE)
  scroller.scrollBy(beyond(x, left, right) / 2, beyond(y, top, bottom) / 2)
}

/** Ignores the click after a drag, which would open the event. */
function suppressClick() {
  const stop = (click: Event) => click.stopPropagation()
  window.addEventListener('click', stop, { capture: true, once: true })
  setTimeout(() => window.removeEventListener('click', stop, { capture: true }))
}
