import { DateTime } from 'luxon'
import type { SchedulerEvent } from '../../ui/scheduler/types.ts'
import type { AppointmentCard } from '../data/appointments.ts'
import { getExclusiveEndDate } from '../data/periods.ts'

/** An appointment in the form that the scheduler needs. */
export interface ShownAppointment extends SchedulerEvent {
  appointment: AppointmentCard
}

export function toShownAppointment(appointment: AppointmentCard, isMovable: boolean): ShownAppointment {
  const isWholeDay = !!appointment.isWholeDay
  return {
    id: String(appointment.id),
    start: DateTime.fromISO(appointment.startDate),
    end: getExclusiveEndDate(isWholeDay, DateTime.fromISO(appointment.endDate)),
    isWholeDay,
    personId: String(appointment.userId),
    isMovable,
    appointment,
  }
}
