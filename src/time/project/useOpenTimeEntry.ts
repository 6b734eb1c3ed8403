import { useLatest } from '../../lib/useLatest.ts'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { startTypingAhead } from '../../ui/screens/useTypedAhead.ts'
import type { Person } from './projectTimeFields.ts'

interface EntryRequest {
  /** The id of a stored entry; undefined for a new one. */
  id?: number
  presets?: Record<string, unknown>
  params?: Record<string, string>
  onSaved?: (saved: Record<string, unknown>) => void
}
export type OpenTimeEntry = (request: EntryRequest) => void

/** Returns a function that opens the form for a person's hours. `settle` waits for the name of another person. */
export function useOpenTimeEntry(shownPerson: Person, settle: () => Promise<boolean>): OpenTimeEntry {
  const openMask = useMaskModal()
  const latest = useLatest(shownPerson)
  const add = async ({ presets, params, onSaved }: EntryRequest) => {
    const typed = startTypingAhead()
    if (!(await settle())) return typed.end()
    const person = latest.current
    openMask({
      entity: 'timeTracking',
      analyticsEntryPoint: 'TimeTrackingMenu',
      presets: { user: person, users: [person], ...presets },
      params: { userId: String(person.id), ...params },
      onSaved,
    })
  }
  return (request) => {
    const { id, onSaved } = request
    if (id === undefined) void add(request)
    else openMask({ entity: 'timeTracking', id, analyticsEntryPoint: 'TimeTrackingMenu', onSaved })
  }
}
