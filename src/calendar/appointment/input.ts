import { readMoment, writeMoment } from '../../i18n/dates.ts'
import type { FormDefinition } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import type { AppointmentAttendee } from './attendees.ts'

type Values = ValuesOf<'appointment'>
type Input = NonNullable<FormDefinition<'appointment'>['input']>

/** How every appointment is sent that is entered here, be it in the form or in a free hour of the calendar. */
export const appointmentInput: Input = ({ remindDate, ...input }, { mask, values }) => ({
  ...input,
  ...(remindDate && { remindDate }),
  ...(mask.isCreateMode && { userId: ownerOf(values) }),
  ...wholeDays(input, values),
})

/** Who enters an appointment of others owns nothing of it. */
const ownerOf = ({ userId, appointmentAttendeeList }: Values) =>
  appointmentAttendeeList?.some((attendee: AppointmentAttendee) => attendee.userId === userId) ? userId : 0

/** The last day counts in as a whole. What was not moved is not sent: the server has it in words of its own. */
function wholeDays(input: Values, { isWholeDay, startDate, endDate }: Values): Values {
  const isMoved = 'startDate' in input || 'endDate' in input || 'isWholeDay' in input
  return isWholeDay && isMoved ? { startDate, endDate: writeMoment(readMoment(endDate).endOf('day')) } : {}
}
