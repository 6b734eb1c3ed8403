import { createContext, type ReactNode, useState, useSyncExternalStore } from 'react'
import { createListeners } from '../lib/listeners.ts'
import { useOpenEntry } from '../ui/fields/openEntry.ts'

/** The search text of the surrounding picker. Its footer uses it as the name of a new record. */
export const TypedTextContext = createContext<Pick<ReturnType<typeof keepText>, 'get' | 'keep'>>({
  get: () => '',
  keep: () => {},
})

interface Props {
  initial?: string
  /** The user has confirmed the text, which the popover reports from now on. */
  isConfirmed?: boolean
  children: ReactNode
}

/** Provides the search text to a picker and its footer, which are not rendered again when the user types. */
export function TypedTextProvider({ initial, isConfirmed = false, children }: Props) {
  const [typed] = useState(() => keepText(initial))
  const text = useSyncExternalStore(typed.subscribe, typed.get)
  useOpenEntry({}, isConfirmed ? undefined : text || undefined)
  return <TypedTextContext value={typed}>{children}</TypedTextContext>
}

function keepText(text = '') {
  const { subscribe, tell } = createListeners()
  return {
    subscribe,
    get: () => text,
    keep: (next: string) => {
      text = next
      tell()
    },
  }
}
