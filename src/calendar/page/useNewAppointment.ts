import { DateTime } from 'luxon'
import { usePermissions } from '../../data/permissions.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { useShownPeople } from '../../pickers/people/shownPeople.ts'
import { attendeeOfUser } from '../../records/attendees.ts'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'

/**
 * Returns a function that opens the form of a new appointment for these users, on the day that the user has selected;
 * undefined without the right to create one.
 */
export function useNewAppointment(userIds: readonly number[], day?: string) {
  const people = useShownPeople(userIds)
  const openMask = useMaskModal()
  if (!usePermissions().permissions.appointment.canAdd()) return undefined
  return () =>
    openMask({
      entity: 'appointment',
      presets: { appointmentAttendeeList: people.map(({ user }) => attendeeOfUser(user)), ...(day && thisHourOn(day)) },
    })
}

function thisHourOn(day: string) {
  const start = DateTime.fromISO(day).set({ hour: DateTime.now().hour })
  return { startDate: writeMoment(start), endDate: writeMoment(start.plus({ hours: 1 })) }
}
