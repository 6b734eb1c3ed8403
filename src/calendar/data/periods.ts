import type { DateTime } from 'luxon'

/** When something happens. A whole-day period ends with the last moment of its last day. */
export interface AppointmentPeriod {
  start: DateTime
  end: DateTime
  isWholeDay: boolean
}

/** The calendar kit ends a whole-day period where the next day begins; everywhere else its last day counts in. */
export const getInclusiveEndDate = (isWholeDay: boolean, end: DateTime) =>
  isWholeDay ? end.minus({ days: 1 }).endOf('day') : end

/** The way back: the end that the kit wants. */
export const getExclusiveEndDate = (isWholeDay: boolean, end: DateTime) =>
  isWholeDay ? end.plus({ days: 1 }).startOf('day') : end

/**
 * What follows a period when it is moved: a reminder, say, stays as long before the start as it was, by the clock on
 * the wall, also when the clocks change in between.
 */
export function movedAlong(moment: DateTime, from: DateTime, to: DateTime) {
  const { days, milliseconds } = from.diff(moment, ['days', 'milliseconds'])
  return to.minus({ days }).minus({ milliseconds })
}
