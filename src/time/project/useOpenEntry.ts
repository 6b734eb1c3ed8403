import { useOpenForm } from '../../ui/screens/useOpenForm.tsx'
import type { Person } from './projectTimeFields.ts'

interface EntryRequest {
  /** An entry that is booked; without it a new one. */
  id?: number
  presets?: Record<string, unknown>
  params?: Record<string, string>
  onSaved?: () => void
}
export type OpenEntry = (request: EntryRequest) => void

/** Opens the form of hours that somebody has worked. */
export function useOpenEntry(person: Person): OpenEntry {
  const openForm = useOpenForm()
  return ({ id, presets, params, onSaved }) =>
    openForm({
      entity: 'timeTracking',
      id,
      analyticsEntryPoint: 'TimeTrackingMenu',
      ...(id === undefined && {
        presets: { user: person, users: [person], ...presets },
        params: { userId: String(person.id), ...params },
      }),
      onSaved,
    })
}
