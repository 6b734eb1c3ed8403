import { defineForm } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { appointmentRecord } from '../../records/appointment.ts'
import { attendeeChanges, attendeeFields } from '../../records/attendees.ts'
import { drawnReminder, usualReminder } from '../../records/reminder.ts'
import { appointmentInput } from './input.ts'

type Values = ValuesOf<'appointment'>

/** The initial values of an appointment drawn into the calendar. `template` contains the attendees and the period. */
export function quickCreateAppointmentDefaults(template: Values, isMeetingPossible: boolean): Values {
  return {
    title: '',
    appointmentState: null,
    startDate: null,
    endDate: null,
    isWholeDay: false,
    appointmentAttendeeList: [],
    isRealAppointment: true,
    exchangeMeeting: isMeetingPossible && template.appointmentAttendeeList?.length > 1,
    ...template,
    remind: true,
    remindDate: drawnReminder(template) ?? null,
  }
}

/**
 * The form of the small dialog. Unlike the full form, it suggests an online meeting if there are several attendees, and
 * always replaces the reminder: it does not show one, so the user cannot have set it.
 */
export const quickCreateForm = (isMeetingPossible: boolean) =>
  defineForm({
    entity: 'appointment',
    record: appointmentRecord,
    // After a lost answer, stored attendees are recognised by their ids.
    fields: { id: null, appointmentAttendeeList: [attendeeFields] },
    tabs: [],
    effects: {
      appointmentAttendeeList: (attendees) => ({ exchangeMeeting: isMeetingPossible && attendees?.length > 1 }),
      startDate: (_start, _previous, { values }) => ({ remindDate: usualReminder(values) }),
    },
    input: appointmentInput,
    relations: ({ values, stored }) => ({
      appointmentAttendeeList: attendeeChanges(values.appointmentAttendeeList, stored.appointmentAttendeeList),
    }),
  })
