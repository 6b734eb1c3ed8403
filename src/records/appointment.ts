import { readMoment, writeMoment } from '../i18n/dates.ts'
import { topicInTitle } from '../masks/fields/topicMarks.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'
import type { FormValues } from '../masks/record/values.ts'
import {
  type AppointmentAttendee,
  attendeeFields,
  attendingContactFields,
  isAddedFor,
  withContact,
} from './attendees.ts'
import { defaultAgain, reminderAfterMove, usualReminder } from './reminder.ts'

/**
 * The times of an appointment that is no longer a whole day: the first hour of a usual work day, or the working hours
 * over several days. Times that were entered before it became a whole day stay.
 */
function timesAfterWholeDay({ startDate, endDate }: FormValues) {
  const [start, end] = [readMoment(startDate), readMoment(endDate)]
  if (+start !== +start.startOf('day') || !end.hasSame(end.endOf('day'), 'minute')) return {}
  const lastHour = start.hasSame(end, 'day') ? 9 : 17
  return {
    startDate: writeMoment(start.set({ hour: 8 })),
    endDate: writeMoment(end.startOf('day').set({ hour: lastHour })),
  }
}

const linked = { id: null } as const

export const appointmentRecord = defineRecord({
  entity: 'appointment',
  together: { ...partnerWithContact, ...projectWithStep },
  idLinks: {
    appointmentState: { to: 'colorId', empty: 0 },
    contract: { to: 'contractId', empty: 0 },
    deliveryNote: { to: 'deliveryNoteId', empty: 0 },
  },
  effects: {
    startDate: {
      with: { isWholeDay: null, remind: null, remindDate: null },
      set: (_startDate, _previous, change) => {
        const remindDate = reminderAfterMove(change)
        return remindDate ? { remindDate } : undefined
      },
    },
    isWholeDay: {
      with: { startDate: null, endDate: null, remind: null, remindDate: null },
      set: (isWholeDay, _previous, { values, before }) => {
        const times = isWholeDay ? {} : timesAfterWholeDay(values)
        // Keeps a reminder that the user has set. Otherwise the new times would move it.
        const remindDate =
          values.remind && (defaultAgain({ values: { ...values, ...times }, before }) ?? values.remindDate)
        return { ...times, ...(remindDate && { remindDate }) }
      },
    },
    remind: {
      with: { startDate: null, isWholeDay: null, remindDate: null },
      set: (remind, _previous, { values }) => (remind ? { remindDate: usualReminder(values) } : undefined),
    },
    remindDate: { with: { remind: null }, set: (remindDate) => (remindDate ? undefined : { remind: false }) },
    businessPartner: {
      with: { contract: linked, deliveryNote: linked },
      set: () => ({ contract: null, deliveryNote: null }),
    },
    project: {
      with: { businessPartner: partnerWithContact.businessPartner },
      // Keeps the choice of "no company" when the user selects a project.
      set: (_project, _previous, { values: { businessPartner } }) =>
        businessPartner && !businessPartner.data ? { businessPartner } : undefined,
    },
    // The contact of a new appointment attends. In a stored one, another contact only replaces one that attends.
    contact: {
      with: { id: null, contact: attendingContactFields, appointmentAttendeeList: [attendeeFields] },
      set: (contact, previous, { values }) => {
        const attendees: AppointmentAttendee[] | undefined = values.appointmentAttendeeList
        const others = attendees?.filter((one) => !isAddedFor(previous, one))
        const isInvited = !values.id || others?.length !== attendees?.length
        return isInvited && (contact || others)
          ? { appointmentAttendeeList: withContact({ ...values, appointmentAttendeeList: others }) }
          : undefined
      },
    },
    appointmentAttendeeList: {
      with: { exchangeMeeting: null },
      set: (attendees, _previous, { values }) =>
        values.exchangeMeeting && !(attendees?.length > 1) ? { exchangeMeeting: false } : undefined,
    },
    // An appointment can only belong to one of the two.
    contract: {
      with: { deliveryNote: linked },
      set: (contract, _previous, { values }) => (contract && values.deliveryNote ? { deliveryNote: null } : undefined),
    },
    deliveryNote: {
      with: { contract: linked },
      set: (deliveryNote, _previous, { values }) => (deliveryNote && values.contract ? { contract: null } : undefined),
    },
    topicMarkList: { with: { title: null }, set: topicInTitle },
  },
  checks: {
    appointmentAttendeeList: {
      of: { id: null, appointmentAttendeeList: [{ id: null, userId: null }] },
      // An appointment that was stored without a user can still be edited.
      isWrong: (values, opened) => !hasSomebody(values) && (!opened.id || hasSomebody(opened)),
      message: 'ERROR.MIN_ONE_USER_PER_APPOINTMENT',
    },
  },
})

/** Whether a user or a resource attends. Companies and their contacts have no calendar. */
const hasSomebody = ({ appointmentAttendeeList }: FormValues) =>
  !!appointmentAttendeeList?.some(({ userId }: FormValues) => userId)
