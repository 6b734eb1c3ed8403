import { readMoment, writeMoment } from '../../i18n/dates.ts'
import { defineForm } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { attendeeChanges } from './attendees.ts'
import { reminderFor } from './period.ts'
import { appointmentRules } from './rules.ts'

type Values = ValuesOf<'appointment'>

/** The initial values of an appointment drawn into the calendar. `template` contains the attendees and the period. */
export function quickCreateAppointmentDefaults(template: Values, isMeetingPossible: boolean): Values {
  const start = readMoment(template.startDate)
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
    remindDate: start.isValid ? writeMoment(start.minus({ minutes: 30 })) : null,
  }
}

/** The rules of the small form. Unlike the full form, it suggests an online meeting if there are several attendees. */
export const quickCreateForm = (isMeetingPossible: boolean) =>
  defineForm({
    entity: 'appointment',
    fields: { id: null },
    tabs: [],
    idLinks: { appointmentState: { to: 'colorId', empty: 0 } },
    effects: {
      appointmentAttendeeList: (attendees) => ({ exchangeMeeting: isMeetingPossible && attendees?.length > 1 }),
      startDate: (_start, _previous, { values }) => reminderOf(values),
      isWholeDay: (_isWholeDay, _previous, { values }) => reminderOf(values),
    },
    ...appointmentRules,
    relations: ({ values }) => ({ appointmentAttendeeList: attendeeChanges(values.appointmentAttendeeList, []) }),
  })

const reminderOf = (values: Values): Values => ({ remindDate: reminderFor(values, 0) })
