import { DateTime } from 'luxon'
import { useState } from 'react'
import { useIsMsTeamsAvailable } from '../../core/msTeams.ts'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { fixWholeDayAppointmentDates, writeMoment } from '../../i18n/dates.ts'
import { topicRelation } from '../../masks/fields/topicMarks.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING, defineForm } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { appointmentRecord } from '../../records/appointment.ts'
import {
  type AppointmentAttendee,
  attendeeChanges,
  attendeeOfUser,
  sortAppointmentAttendees,
  withContact,
} from '../../records/attendees.ts'
import { usualReminder } from '../../records/reminder.ts'
import { AppointmentActions } from './AppointmentActions.tsx'
import { AppointmentGeneralTab } from './AppointmentGeneralTab.tsx'
import { appointmentFields } from './appointmentFields.ts'
import { appointmentInput } from './input.ts'

type Values = ValuesOf<'appointment'>

export const appointmentForm = defineForm({
  entity: 'appointment',
  startsIn: 'title',
  record: appointmentRecord,
  fields: appointmentFields,
  attachments: 'attachmentList',
  subTitle: ({ title }) => title ?? '',
  read: fixWholeDayAppointmentDates,

  useDefaults: useAppointmentDefaults,
  // The attendees determine the owner of the new appointment.
  presets: ({ id: _, userId: __, ...given }) => given,
  complete: (values, given) => {
    const attendees: AppointmentAttendee[] =
      given.appointmentAttendeeList ?? sortAppointmentAttendees(withContact(values))
    return {
      ...values,
      remindDate: values.remindDate ?? usualReminder(values),
      appointmentAttendeeList: attendees,
      exchangeMeeting: !!values.exchangeMeeting && attendees.length > 1,
    }
  },

  // These fields belong together, because each date is adjusted to the other when the user leaves its field.
  inseparable: [['startDate', 'endDate', 'isWholeDay']],
  input: appointmentInput,
  relations: ({ values, stored }) => ({
    appointmentAttendeeList: attendeeChanges(values.appointmentAttendeeList, stored.appointmentAttendeeList),
    ...topicRelation({ values, stored }),
  }),

  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: AppointmentGeneralTab }, 'attachments', 'history'],
  Actions: AppointmentActions,
})

function useAppointmentDefaults({ params }: MaskConfig): Values {
  const user = useUser()
  const { usersById, pending } = useUsersContext()
  const exchangeMeeting = useIsMsTeamsAvailable()
  // Fixed at the time when the form opened.
  const [start] = useState(() => DateTime.now().startOf('hour'))
  const invited = (params.userIds ?? '').split(',').flatMap((id) => usersById.get(Number(id)) ?? [])
  const me = user && {
    id: user.benutzerCode,
    displayName: user.displayName,
    firstName: user.firstName,
    lastName: user.lastName,
    eMail: user.email,
    userKind: 'BENUTZER',
  }
  const dates = { startDate: writeMoment(start), endDate: writeMoment(start.plus({ hours: 1 })), isWholeDay: false }
  return {
    ...dates,
    userId: me?.id,
    remind: true,
    isRealAppointment: true,
    exchangeMeeting,
    appointmentAttendeeList:
      params.userIds && pending ? COMING : (invited.length || !me ? invited : [me]).map(attendeeOfUser),
  }
}
