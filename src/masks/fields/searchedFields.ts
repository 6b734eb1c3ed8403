import { use, useCallback, useSyncExternalStore } from 'react'
import { type Control, useFormContext } from 'react-hook-form'
import { createListeners } from '../../lib/listeners.ts'
import { OpenEntriesContext } from '../../ui/fields/openEntry.ts'

const none: ReadonlySet<string> = new Set()
const searched = new WeakMap<Control, ReadonlySet<string>>()
const { subscribe, tell } = createListeners()

/**
 * The picker fields of the surrounding form that show a search in place of their value, because it has not been answered
 * yet or has found nothing.
 */
export function useSearchedFields() {
  const { control } = useFormContext()
  return useSyncExternalStore(subscribe, () => searched.get(control) ?? none)
}

/** Returns the value of `OpenEntriesContext` for a picker field. */
export function useCountSearch(name: string) {
  const { control } = useFormContext()
  const count = use(OpenEntriesContext)
  return useCallback<typeof count>(
    (change) => {
      count(change)
      const fields = new Set(searched.get(control))
      if (change(0) > 0) fields.add(name)
      else fields.delete(name)
      searched.set(control, fields)
      tell()
    },
    [control, name, count],
  )
}
