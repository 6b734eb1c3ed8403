import { usePermissions } from '../../data/permissions.ts'
import { useShownPeople } from '../../pickers/people/shownPeople.ts'
import { useOpenForm } from '../../ui/screens/useOpenForm.tsx'
import { attendeeOfUser } from '../appointment/attendees.ts'

/** Opens the form of a new appointment of these people; undefined when the user may not enter any. */
export function useNewAppointment(userIds: readonly number[]) {
  const people = useShownPeople(userIds)
  const openForm = useOpenForm()
  if (!usePermissions().permissions.appointment.canAdd()) return undefined
  return () =>
    openForm({
      entity: 'appointment',
      presets: { appointmentAttendeeList: people.map(({ user }) => attendeeOfUser(user)) },
    })
}
