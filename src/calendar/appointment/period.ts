import type { DateTime } from 'luxon'
import { readMoment, writeMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

export type Side = 'startDate' | 'endDate'
type Dates = { [side in Side]?: string | null }

/** The dates that the form shows, and those that the user has typed. The first start counts as typed. */
export interface Period {
  shown: Dates
  typed: Dates
}

/**
 * Adjusts the other date after the user has changed one. A typed date stays, and returns when a typing error in the other
 * one is corrected. An end that was not typed moves with the start.
 */
export function changePeriod(side: Side, values: ValuesOf<'appointment'>, { shown, typed: before }: Period): Period {
  const { startDate, endDate, isWholeDay } = values
  const startBefore = readMoment(shown.startDate)
  const isNewDay = side === 'endDate' && !readMoment(endDate).hasSame(readMoment(shown.endDate), 'day')
  const typed = { ...before, [side]: values[side] }
  // If the typed end is before the typed start, the form shows an earlier start. A new time of the end is still compared
  // with the typed start, so that the end stays on its day.
  const start = side === 'endDate' ? before.startDate : shown.startDate
  if (!isWholeDay && !isNewDay && isOneDay({ ...shown, startDate: start })) typed.endDate = nextTime(typed, start)
  if (side === 'endDate') return { typed, shown: { ...typed, ...following(side, typed, startBefore) } }
  const isEndKept = readMoment(typed.endDate) > readMoment(startDate)
  return { typed, shown: isEndKept ? typed : { startDate, endDate, ...following(side, values, startBefore) } }
}

/** Whether an appointment counts as one day: it ends on the day of its start or, at night, at most 12 hours later. */
function isOneDay({ startDate, endDate }: Dates) {
  const [start, end] = [readMoment(startDate), readMoment(endDate)]
  return end.hasSame(start, 'day') || (end > start && end.diff(start).as('hours') <= 12)
}

/**
 * Moves the end to the next such time after the start: if that is 22:00, an end at "6:00" is on the next day. If the start
 * is 10:00, the end only follows it to another day, because 20 hours are a typing error. Midnight is always the end of the
 * day.
 */
function nextTime({ startDate, endDate }: Dates, startBefore: Dates['startDate']) {
  const start = readMoment(startDate)
  const sameDay = onDay(readMoment(endDate), start)
  const next = writeMoment(sameDay.plus({ days: sameDay > start ? 0 : 1 }))
  const isMidnight = !sameDay.hour && !sameDay.minute
  if (isMidnight || isOneDay({ startDate, endDate: next })) return next
  const moved = start.startOf('day').diff(readMoment(startBefore).startOf('day'), 'days')
  return writeMoment(readMoment(endDate).plus(moved))
}

const onDay = (moment: DateTime, { year, month, day }: DateTime) => moment.set({ year, month, day })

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
  const sameDay = onDay(start, end)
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
