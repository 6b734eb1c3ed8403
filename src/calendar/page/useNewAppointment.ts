import { usePermissions } from '../../data/permissions.ts'
import { useShownPeople } from '../../pickers/people/shownPeople.ts'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { attendeeOfUser } from '../appointment/attendees.ts'

/**
 * Returns a function that opens the form of a new appointment for these users; undefined without the right to create
 * one.
 */
export function useNewAppointment(userIds: readonly number[]) {
  const people = useShownPeople(userIds)
  const openMask = useMaskModal()
  if (!usePermissions().permissions.appointment.canAdd()) return undefined
  return () =>
    openMask({
      entity: 'appointment',
      presets: { appointmentAttendeeList: people.map(({ user }) => attendeeOfUser(user)) },
    })
}
