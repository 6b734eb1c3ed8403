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

interface Change {
  values: Reminded
  before: Reminded
}

/** Returns the default reminder after a change, or undefined if the user has set another one. */
export const defaultAgain = ({ values, before }: Change) =>
  [usualReminder, drawnReminder].find((reminder) => +readMoment(reminder(before)) === +readMoment(values.remindDate))?.(
    values,
  )

/** Returns the reminder after the appointment has moved, or undefined if it stays because the user has set it. */
export function reminderAfterMove({ values, before }: Change) {
  if (!values.remind || !readMoment(values.startDate).isValid) return undefined
  return values.remindDate ? defaultAgain({ values, before }) : usualReminder(values)
}
