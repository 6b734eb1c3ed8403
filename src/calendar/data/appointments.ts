import type { DateTime } from 'luxon'
import { useCallback, useMemo } from 'react'
import { datesToSend, inPeriod, periodFields, periodFilter } from '../../data/appointmentPeriod.ts'
import { useDataMutation } from '../../data/save.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { fixWholeDayAppointmentDates, writeMoment } from '../../i18n/dates.ts'
import type { RecordOf } from '../../model/fields.ts'
import { reminderAfterMove } from '../../records/reminder.ts'
import type { AppointmentPeriod } from './periods.ts'

const partner = { customer: { id: null, name: null }, supplier: { id: null, name: null } } as const

/** The fields of an appointment that the calendar needs to draw, preview and move it. */
const fields = {
  id: null,
  title: null,
  city: null,
  ...periodFields,
  privat: null,
  parentId: null,
  userId: null,
  remind: null,
  remindDate: null,
  businessPartner: { id: null, businessPartnerType: null, data: partner },
  contact: {
    id: null,
    displayName: null,
    businessPartnerId: null,
    businessPartnerType: null,
    eMail: null,
    phoneNumber: null,
    phoneNumber2: null,
    phoneNumber3: null,
    phoneNumberPrivate: null,
  },
  project: { id: null, name: null },
  user: { id: null, displayName: null, shortName: null, userKind: null },
  appointmentState: { id: null, name: null, hexColorForeground: null, outOfOffice: null },
  contractId: null,
  contract: { id: null, note: null, contractNumber: null },
  deliveryNoteId: null,
  deliveryNote: { id: null, note: null, number: null },
  appointmentAttendeeList: [
    {
      id: null,
      ressource: { displayName: null, id: null, userKind: null },
      user: { id: null, displayName: null },
      contact: { id: null, displayName: null },
      businessPartner: { id: null, data: partner },
    },
  ],
  note: null,
  meetingUrl: null,
} as const

/**
 * An appointment in the calendar of one user. Every attendee has their own copy, which the server keeps in sync. A
 * whole-day appointment includes its last day.
 */
export type AppointmentCard = RecordOf<'appointment', typeof fields>

interface ShownAppointments {
  /** The owners of the calendars. */
  userIds: readonly number[]
  from: DateTime
  /** The end of the period, exclusive. */
  to: DateTime
  /** The ids of appointment states. 0 includes appointments without one. An empty list means all. */
  stateIds?: readonly number[]
}

/** The appointments of users in a period, always up to date. */
export function useAppointments({ userIds, from, to, stateIds = [] }: ShownAppointments) {
  const { data, pending, failed, refetch } = useDataProvider(
    {
      operationName: 'GetAppointmentsForCalendar',
      entity: 'appointment',
      data: fields,
      filter: [
        ...periodFilter({ from, to }),
        // An id that does not exist: without users, there must be no appointments.
        { userId: { $in: userIds.length ? userIds : [-1] } },
        ...stateFilter(stateIds),
      ],
      live: true,
    },
    WHOLE_LIST,
  )
  const appointments = useMemo(() => inPeriod(data, { from, to }), [data, from, to])
  return { appointments, pending, failed, refetch }
}

/** The appointment of a card that stays open while a colleague changes it. */
export function useCurrentAppointment(card: AppointmentCard): AppointmentCard {
  const { data } = useDataProvider(
    {
      operationName: 'GetAppointmentForPreview',
      entity: 'appointment',
      data: fields,
      filter: [{ id: { $eq: card.id } }],
      live: true,
    },
    1,
  )
  return useMemo(() => (data[0] ? fixWholeDayAppointmentDates(data[0]) : card), [data, card])
}

function stateFilter(stateIds: readonly number[]) {
  if (!stateIds.length) return []
  const isOneOf = { colorId: { $in: stateIds } }
  return [stateIds.includes(0) ? { $or: [isOneOf, { colorId: { $eq: null } }] } : isOneOf]
}

type Moved = Pick<AppointmentCard, 'startDate' | 'isWholeDay' | 'remind' | 'remindDate'>

/** The changes to send when an appointment is moved, including its reminder. */
export function changesOfMove(card: Moved, { start, end }: Omit<AppointmentPeriod, 'isWholeDay'>) {
  const remindDate = reminderAfterMove({ values: { ...card, startDate: writeMoment(start) }, before: card })
  return { ...datesToSend({ start, end, isWholeDay: card.isWholeDay }), ...(remindDate && { remindDate }) }
}

/**
 * Returns a function that moves an appointment. Resolves with whether the server has accepted it. If not, the user has
 * seen a message.
 */
export function useMoveAppointment() {
  const [save] = useDataMutation({ entity: 'appointment', responseData: { id: null } })
  return useCallback(
    async (card: AppointmentCard, period: Omit<AppointmentPeriod, 'isWholeDay'>) => {
      const { saved } = await save({ id: card.id, ...changesOfMove(card, period) })
      return !!saved
    },
    [save],
  )
}
