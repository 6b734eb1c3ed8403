import { readMoment, writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import type { FormDefinition } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { type AppointmentAttendee, hasCalendar } from './attendees.ts'

type Values = ValuesOf<'appointment'>

/** What holds for every appointment that is entered here, be it in the form or in a free hour of the calendar. */
export const appointmentRules = {
  // One that was stored without anybody from here can still be changed.
  check: (values, opened) => ({
    appointmentAttendeeList:
      !hasSomebody(values) && (!opened.id || hasSomebody(opened)) && t('ERROR.MIN_ONE_USER_PER_APPOINTMENT'),
  }),
  input: ({ remindDate, ...input }, { mask, values }) => ({
    ...input,
    ...(remindDate && { remindDate }),
    ...(mask.isCreateMode && { userId: ownerOf(values) }),
    ...wholeDays(input, values),
  }),
} satisfies Pick<FormDefinition<'appointment'>, 'check' | 'input'>

const hasSomebody = ({ appointmentAttendeeList }: Values) => !!appointmentAttendeeList?.some(hasCalendar)

/** Who enters an appointment of others owns nothing of it. */
const ownerOf = ({ userId, appointmentAttendeeList }: Values) =>
  appointmentAttendeeList?.some((attendee: AppointmentAttendee) => attendee.userId === userId) ? userId : 0

/** The last day counts in as a whole. What was not moved is not sent: the server has it in words of its own. */
function wholeDays(input: Values, { isWholeDay, startDate, endDate }: Values): Values {
  const isMoved = 'startDate' in input || 'endDate' in input || 'isWholeDay' in input
  return isWholeDay && isMoved ? { startDate, endDate: writeMoment(readMoment(endDate).endOf('day')) } : {}
}
