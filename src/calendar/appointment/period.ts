import type { DateTime } from 'luxon'
import { readMoment, writeMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

export type Side = 'startDate' | 'endDate'
type Dates = { [side in Side]?: string | null }

/** The dates as the user has entered them, and as the form shows them after it has adjusted one to the other. */
export interface Period {
  given: Dates
  shown: Dates
  /** The program has put the end on the day after the one that the user has entered. */
  isNextDay?: boolean
  /** The user has entered the end. */
  isEndTyped?: boolean
}

/**
 * Adjusts the other date after the user has changed one. A date that was moved because of a typing error returns when the
 * error is corrected.
 */
export function changePeriod(side: Side, values: ValuesOf<'appointment'>, before: Period): Period {
  const { startDate, endDate } = values
  const { given, shown } = before
  if (side === 'endDate') {
    const start = startDate === shown.startDate ? given.startDate : startDate
    const { isNextDay, ...entered } = overMidnight({ ...values, startDate: start }, before)
    return {
      given: entered,
      shown: { ...entered, ...following(side, entered, readMoment(shown.startDate)) },
      isNextDay,
      isEndTyped: true,
    }
  }
  const moved = { startDate, endDate, ...following(side, values, readMoment(shown.startDate)) }
  const wasOneDay = before.isNextDay || isOneDay(shown)
  const result = (shown: Dates, given = shown) => ({
    given,
    shown,
    isNextDay: wasOneDay && !isOneDay(shown),
    isEndTyped: before.isEndTyped,
  })
  if (!before.isEndTyped) return result(moved)
  const [start, typed] = [readMoment(startDate), readMoment(given.endDate)]
  const end = wasOneDay && !values.isWholeDay ? onDayOf(start, typed, before.isNextDay) : typed
  // Otherwise the typed end returns when the start is corrected.
  return end > start ? result({ startDate, endDate: writeMoment(end) }) : result(moved, { ...given, startDate })
}

/** With `isNight`, the end can be on the next day. */
function onDayOf(start: DateTime, end: DateTime, isNight = false) {
  const { year, month, day } = start
  const sameDay = end.set({ year, month, day })
  return sameDay.plus({ days: isNight && sameDay <= start ? 1 : 0 })
}

const isOneDay = ({ startDate, endDate }: Dates) => readMoment(startDate).hasSame(readMoment(endDate), 'day')

/**
 * If the user has only changed the time of an end, the next such time after the start is meant: "6:00" after 22:00 is on
 * the next day. More than 12 hours are more likely a typing error.
 */
function overMidnight(
  { startDate, endDate, isWholeDay }: ValuesOf<'appointment'>,
  { shown, isNextDay }: Period,
): Dates & Pick<Period, 'isNextDay'> {
  const [start, end] = [readMoment(startDate), readMoment(endDate)]
  const entered = end.minus({ days: isNextDay ? 1 : 0 })
  if (isWholeDay || !end.hasSame(readMoment(shown.endDate), 'day') || !entered.hasSame(start, 'day'))
    return { startDate, endDate }
  const isOver = entered <= start
  const next = entered.plus({ days: isOver ? 1 : 0 })
  if (next.diff(start).as('hours') > 12) return { startDate, endDate, isNextDay }
  return { startDate, endDate: writeMoment(next), isNextDay: isOver }
}

/**
 * Returns the other date after one was changed. A new start moves the end, so that the appointment stays as long as it
 * was. A new end changes its length. Only an end before the start moves the start: to the same day and, if that is
 * still too late, to the end itself.
 */
export function following(
  set: Side,
  values: ValuesOf<'appointment'>,
  startBefore: DateTime,
): { [side in Side]?: string } {
  const [start, end] = [readMoment(values.startDate), readMoment(values.endDate)]
  if (set === 'startDate') {
    if (!start.isValid || +start === +startBefore) return {}
    return {
      endDate: writeMoment(end >= startBefore ? endAfterMove(end, startBefore, start, values.isWholeDay) : start),
    }
  }
  if (!(start > end)) return {}
  const { year, month, day } = end
  const sameDay = start.set({ year, month, day })
  return { startDate: writeMoment(sameDay > end ? end : sameDay) }
}

/** Keeps the length. Over midnight it is local time: a night shift ends at 6:00 on the day of a clock change, too. */
function endAfterMove(end: DateTime, from: DateTime, to: DateTime, isWholeDay: boolean) {
  if (end.hasSame(from, 'day') && !isWholeDay) return to.plus(end.diff(from))
  const onClock = (moment: DateTime) => moment.setZone('utc', { keepLocalTime: true })
  return onClock(to)
    .plus(onClock(end).diff(onClock(from)))
    .setZone(to.zone, { keepLocalTime: true })
}
