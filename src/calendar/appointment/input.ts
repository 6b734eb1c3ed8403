import { datesToSend } from '../../data/appointmentPeriod.ts'
import { readMoment } from '../../i18n/dates.ts'
import type { FormDefinition } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import type { AppointmentAttendee } from '../../records/attendees.ts'

type Values = ValuesOf<'appointment'>
type Input = NonNullable<FormDefinition<'appointment'>['input']>

/** What is sent for an appointment, by the full form and by the small one of the calendar. */
export const appointmentInput: Input = ({ remindDate, ...input }, { mask, values, stored }) => ({
  ...input,
  ...(remindDate && { remindDate }),
  ...(mask.isCreateMode && { userId: values.userId }),
  ...((mask.isCreateMode || isOwnerAttending(stored)) && !isOwnerAttending(values) && { userId: 0 }),
  ...wholeDays(input, values),
})

/** The appointment is in its owner's calendar, so it only belongs to its creator as long as they attend it. */
const isOwnerAttending = ({ userId, appointmentAttendeeList }: Values) =>
  !!appointmentAttendeeList?.some((attendee: AppointmentAttendee) => attendee.userId === userId)

/**
 * Unchanged dates are not sent, because the server stores them in another form. So both are sent if the appointment
 * becomes a whole day or is no longer one.
 */
function wholeDays(input: Values, { isWholeDay, startDate, endDate }: Values): Values {
  const isSwitched = 'isWholeDay' in input
  if (!isWholeDay) return isSwitched ? { startDate, endDate } : {}
  const isMoved = isSwitched || 'startDate' in input || 'endDate' in input
  return isMoved ? datesToSend({ start: readMoment(startDate), end: readMoment(endDate), isWholeDay }) : {}
}
