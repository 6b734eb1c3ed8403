import type { DateTime } from 'luxon'
import { readMoment, writeMoment } from '../i18n/dates.ts'

/** The fields of an appointment that its reminder depends on. */
interface Reminded {
  startDate?: string | null
  isWholeDay?: boolean | null
  remind?: boolean | null
  remindDate?: string | null
}

/** The time of the reminder: some minutes before the start; for whole days at 13:00 on the day before. */
function reminderFor({ startDate, isWholeDay }: Reminded, minutes: number) {
  const start = readMoment(startDate)
  if (!start.isValid) return undefined
  return writeMoment(isWholeDay ? start.startOf('day').minus({ days: 1 }).set({ hour: 13 }) : start.minus({ minutes }))
}

/** The default reminder of the form. */
export const usualReminder = (appointment: Reminded) => reminderFor(appointment, 15)
/** The default reminder of appointments created in the calendar. */
export const drawnReminder = (appointment: Reminded) => reminderFor(appointment, 30)

/** Whether the reminder still has the default time, even if the user has chosen another day. */
export const hasUsualTime = (appointment: Reminded) =>
  timeOfDay(readMoment(appointment.remindDate)) === timeOfDay(readMoment(usualReminder(appointment)))

interface Change {
  values: Reminded
  before: Reminded
}

/** Returns the default reminder after a change, or undefined if the user has set another one. */
export const defaultAgain = ({ values, before }: Change) =>
  [usualReminder, drawnReminder].find((reminder) => +readMoment(reminder(before)) === +readMoment(values.remindDate))?.(
    values,
  )

/** The reminder after the appointment has moved. One that the user has set moves along. */
export function reminderAfterMove(change: Change) {
  const { values } = change
  if (!values.remind || !readMoment(values.startDate).isValid) return undefined
  return values.remindDate ? (defaultAgain(change) ?? movedAlong(change)) : usualReminder(values)
}

/**
 * "Two hours before" keeps its distance to the start, "the day before at 16:00" its time of day. Counts in local time, so
 * that both are right after a clock change.
 */
function movedAlong({ values, before }: Change) {
  const [start, startBefore, reminder] = [values.startDate, before.startDate, values.remindDate].map((text) =>
    readMoment(text).setZone('utc', { keepLocalTime: true }),
  ) as [DateTime, DateTime, DateTime]
  const distance = reminder.hasSame(startBefore, 'day')
    ? start.diff(startBefore)
    : start.startOf('day').diff(startBefore.startOf('day'))
  const moved = reminder.plus(distance).setZone('default', { keepLocalTime: true })
  return moved.isValid ? writeMoment(moved) : undefined
}

const timeOfDay = (moment: DateTime) => moment.toFormat('HH:mm')
