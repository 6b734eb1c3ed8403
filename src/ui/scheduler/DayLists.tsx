import { DateTime } from 'luxon'
import {
  type CSSProperties,
  Fragment,
  type MouseEvent,
  memo,
  type ReactNode,
  useDeferredValue,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { t, useLanguage } from '../../i18n/texts.ts'
import { remToPx, useIsScreenFrom, useIsUpright } from '../../lib/dom.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useToday } from '../../lib/useToday.ts'
import { useResizeObserver } from '../look/useResizeObserver.ts'
import { Card } from './Card.tsx'
import css from './DayLists.module.css'
import { daysBetween, daysOf, eventsByPlace, placeOf } from './days.ts'
import type { DayArrangement, SchedulerEvent, ShownProps } from './types.ts'
import { useDayGestures } from './useDayGestures.ts'

type Props<E extends SchedulerEvent> = ShownProps<E, DayArrangement>

/** The calendar for weeks and months: each day lists its events, for all users together or per person. */
export function DayLists<E extends SchedulerEvent>(props: Props<E>) {
  const { arrangement, from, to, hidesWeekend, freeDays, events, people, renderEvent, renderPerson } = props
  const locale = useLanguage()
  const today = useToday()
  const latest = useLatest(props)
  const { gesture, handlers } = useDayGestures(props)
  const period = useMemo(() => ({ start: from, end: to }), [from, to])
  const days = useMemo(
    () => daysBetween(period).filter(({ weekday }) => !hidesWeekend || weekday < 6),
    [period, hidesWeekend],
  )
  const isMonth = arrangement === 'month'
  const byPerson = arrangement.includes('By')
  const places = useMemo(() => eventsByPlace(events, period, byPerson), [events, period, byPerson])
  const { box, space, lowestWeek } = useSpace(arrangement, days.length / 7)
  /** Cards on phones are too small for a finger, so a tap anywhere on a day opens a list of its events. */
  const openDay = (click: MouseEvent) => {
    const element = (click.target as HTMLElement).closest<HTMLElement>('[data-day]')
    const listed = element && places.get(placeOf(element.dataset.day!))
    if (!listed) return
    click.stopPropagation()
    latest.current.onOpenMore(listed, element, DateTime.fromISO(element.dataset.day!))
  }
  useScrollTo(box, arrangement.startsWith('monthBy') && people.length ? props.shownDay : undefined, props.choices)

  /** The cells that the dragged event would occupy. */
  const aimed = new Set(
    gesture && daysOf(gesture.period).map((day) => placeOf(day.toISODate()!, byPerson ? gesture.personId : undefined)),
  )
  const cell = (day: DateTime, personId?: string) => {
    const date = day.toISODate()!
    const place = placeOf(date, personId)
    const listed = places.get(place)
    const isHeld = !!gesture?.event && !!listed?.some(({ id }) => id === gesture.event!.id)
    return (
      <Day
        key={place}
        day={day}
        personId={personId}
        isNumbered={isMonth}
        isOff={day.weekday > 5 || freeDays.includes(date)}
        isOtherMonth={isMonth && !day.hasSame(days[10]!, 'month')}
        isToday={date === today}
        listed={listed}
        {...space}
        held={isHeld ? gesture!.event : undefined}
        aim={aimed.has(place) ? (gesture!.event ?? 'new') : undefined}
        render={renderEvent}
        latest={latest}
      />
    )
  }
  const head = (day: DateTime) => (
    <div key={day.toISODate()} className={css.dayHead} data-today={day.toISODate() === today || undefined}>
      {day.setLocale(locale).toFormat('ccc')}
      {!isMonth && <b>{day.day}</b>}
    </div>
  )
  return (
    <div
      ref={box}
      className={css.lists}
      data-arrangement={arrangement}
      data-holding={gesture?.kind}
      style={
        {
          '--days': isMonth ? 7 : days.length,
          '--people': people.length,
          '--lowestWeek': `${lowestWeek}rem`,
        } as CSSProperties
      }
      {...handlers}
      onClickCapture={space.sizes === narrow ? openDay : undefined}
    >
      {arrangement.endsWith('ByColumns') ? (
        <>
          {people.map(({ id }) => (
            <div key={id} className={css.personHead}>
              <div>{renderPerson(id)}</div>
            </div>
          ))}
          {people.map(({ id }) => (
            <Fragment key={id}>{days.map(head)}</Fragment>
          ))}
          {people.map(({ id }) => (
            <Fragment key={id}>{days.map((day) => cell(day, id))}</Fragment>
          ))}
        </>
      ) : (
        <>
          {byPerson && <div className={css.corner} />}
          {days.slice(0, isMonth ? 7 : undefined).map(head)}
          {byPerson
            ? people.map(({ id }) => (
                <Fragment key={id}>
                  <div className={css.rowHead}>{renderPerson(id)}</div>
                  {days.map((day) => cell(day, id))}
                </Fragment>
              ))
            : days.map((day) => cell(day))}
        </>
      )}
    </div>
  )
}

interface DayProps<E extends SchedulerEvent> extends Space {
  day: DateTime
  personId?: string
  isNumbered: boolean
  isOff: boolean
  isOtherMonth: boolean
  isToday: boolean
  listed?: readonly E[]
  held?: E
  /** The dragged event, if it would be dropped on this day. */
  aim?: E | 'new'
  render: Props<E>['renderEvent']
  latest: { readonly current: Props<E> }
}

const Day = memo(function Day<E extends SchedulerEvent>(props: DayProps<E>) {
  const { day, personId, isNumbered, listed = [], held, aim, render, latest } = props
  const shown = fittingIn(props, listed)
  // The day of a whole team can be longer than the screen. The visible cards are drawn first.
  const drawn = useDeferredValue(Number.POSITIVE_INFINITY, mostInSight())
  const nextDay = day.plus({ days: 1 })
  const label = day.setLocale(useLanguage()).toFormat('cccc, d. MMMM')
  return (
    <div
      className={css.day}
      data-day={day.toISODate()}
      data-person={personId}
      data-off={props.isOff || undefined}
      data-out={props.isOtherMonth || undefined}
      data-today={props.isToday || undefined}
    >
      {isNumbered && <b>{day.day}</b>}
      <ul aria-label={label}>
        {aim && (
          <li className={css.aim}>
            {aim === 'new' ? <strong className={css.drawn}>{t('CALENDAR.NEW.EVENT.TITLE')}</strong> : render(aim)}
          </li>
        )}
        {shown.slice(0, drawn).map((event) => (
          <li key={event.id} data-event={event.id} data-held={event.id === held?.id || undefined}>
            <Card event={event} day={day} render={render} latest={latest} />
            {event.isMovable && event.end <= nextDay && <span data-grip className={css.grip} />}
          </li>
        ))}
        {shown.length < listed.length && (
          <li>
            <button
              type="button"
              className={css.more}
              onClick={({ currentTarget }) => latest.current.onOpenMore(listed.slice(shown.length), currentTarget)}
            >
              {t('COMMON.COUNT_MORE', { count: listed.length - shown.length })}
            </button>
          </li>
        )}
      </ul>
    </div>
  )
}, isSameDay) as <E extends SchedulerEvent>(props: DayProps<E>) => ReactNode

/** Each change of an event creates new lists, although most days have not changed. */
function isSameDay<E extends SchedulerEvent>({ listed: before = [], ...old }: DayProps<E>, props: DayProps<E>) {
  const { listed = [], ...others } = props
  return (
    listed.length === before.length &&
    listed.every((event, index) => event === before[index]) &&
    Object.entries(others).every(([name, value]) => value === old[name as keyof typeof old])
  )
}

const mostInSight = () => Math.ceil(window.innerHeight / remToPx(USUAL_CARD))
/** The height of a card with three lines, in rem. */
const USUAL_CARD = 3

/** Scrolls sideways, so that the day comes first beside the column of people. Without a day, a month that becomes a week begins with the first column. */
function useScrollTo(box: { readonly current: HTMLElement | null }, day: string | undefined, choices?: number) {
  const again = day && choices
  useLayoutEffect(() => {
    const lists = box.current!
    if (!day) lists.scrollTo({ left: 0 })
    const cell = day && lists.querySelector<HTMLElement>(`[data-day="${day}"]`)
    const people = lists.querySelector<HTMLElement>(`.${css.corner}`)
    if (cell) lists.scrollTo({ left: cell.offsetLeft - lists.offsetLeft - (people?.offsetWidth ?? 0) })
    // biome-ignore lint/correctness/useExhaustiveDependencies: choosing the same day again scrolls back to it
  }, [box, day, again])
}

/** The room for the cards of a day, and how much of it a card takes. `more` is the button for those that do not fit. */
interface Space {
  room: number
  sizes: { timed: number; wholeDay: number; more: number }
}
const counted: Space['sizes'] = { timed: 1, wholeDay: 1, more: 1 }
/** In rem, with the gap. Only wide screens have room for the time above the title. */
const wide: Space['sizes'] = { timed: 2.75, wholeDay: 1.625, more: 1.25 }
const landscape: Space['sizes'] = { ...wide, more: 3 }
const narrow: Space['sizes'] = { timed: 1.875, wholeDay: 1.875, more: 1.25 }
/** In rem: the names of the weekdays, and the number of a day with the space around its cards. */
const [WEEKDAYS, NUMBER] = [2, 2.375]
const MOST_IN_MONTH = 4

/** A week can scroll. A month shows all days without scrolling, except on phones in landscape, where no event would fit. */
function useSpace(arrangement: DayArrangement, weeks: number) {
  const box = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState(window.innerHeight)
  const isWide = useIsScreenFrom('sm')
  const isMonth = arrangement === 'month'
  // Only the month needs the height, and measuring forces a layout.
  useLayoutEffect(() => {
    if (isMonth) setHeight(box.current!.clientHeight)
  }, [isMonth])
  useResizeObserver(box, ({ contentRect }) => isMonth && setHeight(Math.floor(contentRect.height)))
  const isUpright = useIsUpright()
  const lowestWeek = isUpright ? 4 : 8.25
  const inMonth = Math.max(lowestWeek, (height / (remToPx(100) / 100) - WEEKDAYS) / weeks) - NUMBER
  const space: Space = isMonth
    ? { room: inMonth, sizes: !isUpright ? landscape : isWide ? wide : narrow }
    : { room: arrangement.startsWith('week') ? Number.POSITIVE_INFINITY : MOST_IN_MONTH, sizes: counted }
  return { box, space, lowestWeek }
}

/** The first events of a day that fit, together with the button for the others. */
function fittingIn<E extends SchedulerEvent>({ room, sizes }: Space, events: readonly E[]) {
  const countIn = (room: number) => {
    let left = room
    const beyond = events.findIndex(({ isWholeDay }) => (left -= isWholeDay ? sizes.wholeDay : sizes.timed) < 0)
    return beyond < 0 ? events.length : beyond
  }
  return countIn(room) === events.length ? events : events.slice(0, countIn(room - sizes.more))
}
