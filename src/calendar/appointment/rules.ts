import { readMoment, writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import type { FormDefinition } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { type AppointmentAttendee, hasCalendar } from './attendees.ts'

type Values = ValuesOf<'appointment'>

/** The rules for every appointment, in the full form and in the small one of the calendar. */
export const appointmentRules = {
  // An appointment that was stored without a user can still be edited.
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

/** The creator of an appointment only owns it if they attend it. */
const ownerOf = ({ userId, appointmentAttendeeList }: Values) =>
  appointmentAttendeeList?.some((attendee: AppointmentAttendee) => attendee.userId === userId) ? userId : 0

/**
 * A whole-day appointment includes its last day. Unchanged dates are not sent, because the server stores them in
 * another form.
 */
function wholeDays(input: Values, { isWholeDay, startDate, endDate }: Values): Values {
  const isMoved = 'startDate' in input || 'endDate' in input || 'isWholeDay' in input
  return isWholeDay && isMoved ? { startDate, endDate: writeMoment(readMoment(endDate).endOf('day')) } : {}
}
