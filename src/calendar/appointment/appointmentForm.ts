import { DateTime } from 'luxon'
import { useState } from 'react'
import { useIsMsTeamsAvailable } from '../../core/msTeams.ts'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { fixWholeDayAppointmentDates, writeMoment } from '../../i18n/dates.ts'
import { topicInTitle, topicRelation } from '../../masks/fields/topicMarks.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING, defineForm } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { AppointmentActions } from './AppointmentActions.tsx'
import { AppointmentGeneralTab } from './AppointmentGeneralTab.tsx'
import { appointmentFields } from './appointmentFields.ts'
import {
  type AppointmentAttendee,
  attendeeChanges,
  attendeeKey,
  attendeeOfContact,
  attendeeOfUser,
  sortAppointmentAttendees,
} from './attendees.ts'
import { reminderFor } from './period.ts'
import { appointmentRules } from './rules.ts'

type Values = ValuesOf<'appointment'>

export const appointmentForm = defineForm({
  entity: 'appointment',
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
      appointmentAttendeeList: attendees,
      exchangeMeeting: !!values.exchangeMeeting && attendees.length > 1,
    }
  },

  idLinks: {
    appointmentState: { to: 'colorId', empty: 0 },
    contract: { to: 'contractId', empty: 0 },
    deliveryNote: { to: 'deliveryNoteId', empty: 0 },
  },
  effects: {
    startDate: (_start, _previous, { values }) => reminderOf(values),
    isWholeDay: (_isWholeDay, _previous, { values }) => reminderOf(values),
    remind: (_remind, _previous, { values }) => reminderOf(values),
    remindDate: (remindDate) => (remindDate ? undefined : { remind: false }),
    businessPartner: () => ({ contract: null, deliveryNote: null }),
    // Keeps the choice of "no company" when the user selects a project.
    project: (_project, _previous, { values: { businessPartner } }) =>
      businessPartner && !businessPartner.data ? { businessPartner } : undefined,
    contact: (contact, _previous, { values }) =>
      contact && !values.id ? { appointmentAttendeeList: withContact(values) } : undefined,
    appointmentAttendeeList: (attendees, _previous, { values }) =>
      values.exchangeMeeting && !(attendees?.length > 1) ? { exchangeMeeting: false } : undefined,
    // An appointment can only belong to one of the two.
    contract: (contract, _previous, { values }) =>
      contract && values.deliveryNote ? { deliveryNote: null } : undefined,
    deliveryNote: (deliveryNote, _previous, { values }) =>
      deliveryNote && values.contract ? { contract: null } : undefined,
    topicMarkList: topicInTitle,
  },

  ...appointmentRules,
  relations: ({ values, stored }) => ({
    appointmentAttendeeList: attendeeChanges(values.appointmentAttendeeList, stored.appointmentAttendeeList),
    ...topicRelation({ values, stored }),
  }),

  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: AppointmentGeneralTab }, 'attachments', 'history'],
  Actions: AppointmentActions,
})

/** The hour at which the reminder for a whole day appears on the day before. */
const AFTERNOON = 13

const reminderOf = (values: Values): Values => {
  const remindDate = values.remind && reminderFor(values, AFTERNOON)
  return remindDate ? { remindDate } : {}
}

/** Adds the contact to the attendees. */
function withContact({ contact, businessPartner, appointmentAttendeeList }: Values): AppointmentAttendee[] {
  const attendees: AppointmentAttendee[] = appointmentAttendeeList ?? []
  if (!contact) return attendees
  const guest = attendeeOfContact({
    ...contact,
    businessPartner,
    businessPartnerId: businessPartner?.data?.id,
    businessPartnerType: businessPartner?.businessPartnerType,
  })
  return attendees.some((attendee) => attendeeKey(attendee) === attendeeKey(guest)) ? attendees : [...attendees, guest]
}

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
    remindDate: reminderFor(dates, AFTERNOON),
    isRealAppointment: true,
    exchangeMeeting,
    appointmentAttendeeList:
      params.userIds && pending ? COMING : (invited.length || !me ? invited : [me]).map(attendeeOfUser),
  }
}
