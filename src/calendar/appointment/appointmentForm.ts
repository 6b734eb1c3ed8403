import { DateTime } from 'luxon'
import { useState } from 'react'
import { useIsMsTeamsAvailable } from '../../core/msTeams.ts'
import { useUser } from '../../core/user.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import { useUsersContext } from '../../data/users.tsx'
import { fixWholeDayAppointmentDates, writeMoment } from '../../i18n/dates.ts'
import { topicRelation } from '../../masks/fields/topicMarks.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import {
  COMING,
  defineForm,
  type FormChange,
  type FormDefinition,
  type FormSaveResult,
} from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { useUpsert } from '../../masks/saving/useUpsert.ts'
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
  presets: ({ id: _, parentId: __, userId: ___, ...given }) => given,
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
  useSave: useSaveForOwner,
  input: appointmentInput,
  relations: ({ values, stored }) => ({
    appointmentAttendeeList: attendeeChanges(values.appointmentAttendeeList, stored.appointmentAttendeeList),
    ...topicRelation({ values, stored }),
  }),

  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: AppointmentGeneralTab }, 'attachments', 'history'],
  Actions: AppointmentActions,
})

/**
 * Every attendee has a copy of the appointment, which the server keeps in sync. The original stays in its owner's
 * calendar until it has no owner, so a copy from which they are removed also changes the original.
 */
function useSaveForOwner(mask: MaskConfig, form: FormDefinition) {
  const save = useUpsert(mask, form)
  const read = useReadRecords()
  const [saveOriginal] = useDataMutation({ entity: 'appointment', responseData: { id: null } })
  return async (change: FormChange): Promise<FormSaveResult> => {
    const { values, stored } = change
    const staying = usersIn(values)
    const removed = usersIn(stored).filter((id) => !staying.includes(id))
    if (stored.parentId && removed.length > 0) {
      const data = { id: null, userId: null }
      const filter = [{ id: { $eq: stored.parentId } }]
      try {
        const [original] = await read({ untyped: true, entity: 'appointment', data, filter }, 1)
        const { failed } = removed.includes(original?.userId)
          ? await saveOriginal({ id: stored.parentId, userId: 0 })
          : {}
        if (failed) return { failed }
      } catch (error) {
        return { failed: { error: error as Error, errors: [] } }
      }
    }
    return save(change)
  }
}
const usersIn = ({ appointmentAttendeeList }: Values): unknown[] =>
  (appointmentAttendeeList ?? []).flatMap(({ userId }: AppointmentAttendee) => userId || [])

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
