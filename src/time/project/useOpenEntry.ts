import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import type { Person } from './projectTimeFields.ts'

interface EntryRequest {
  /** The id of a stored entry; undefined for a new one. */
  id?: number
  presets?: Record<string, unknown>
  params?: Record<string, string>
  onSaved?: (saved: Record<string, unknown>) => void
}
export type OpenEntry = (request: EntryRequest) => void

/** Returns a function that opens the form for a person's hours. */
export function useOpenEntry(person: Person): OpenEntry {
  const openMask = useMaskModal()
  return ({ id, presets, params, onSaved }) =>
    openMask({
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
