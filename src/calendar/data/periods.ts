import type { DateTime } from 'luxon'

/** A period. If it is a whole day, it ends with the last moment of its last day. */
export interface AppointmentPeriod {
  start: DateTime
  end: DateTime
  isWholeDay: boolean
}

/** Converts an end from the calendar kit, where a whole day ends at the start of the next one. */
export const getInclusiveEndDate = (isWholeDay: boolean, end: DateTime) =>
  isWholeDay ? end.minus({ days: 1 }).endOf('day') : end

/** Converts an end for the calendar kit. */
export const getExclusiveEndDate = (isWholeDay: boolean, end: DateTime) =>
  isWholeDay ? end.plus({ days: 1 }).startOf('day') : end
