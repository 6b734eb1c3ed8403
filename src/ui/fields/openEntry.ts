import { createContext, type ReactNode, use, useEffect } from 'react'
import { createListeners } from '../../lib/listeners.ts'

/** A text in a field that is not a value yet, such as "31.02.". */
export interface OpenEntry {
  label?: string
  text: string
  /** The value is on its way: the user has confirmed a search before its answer. */
  isComing?: boolean
}

/** Forms and previews ask or tell the user before such texts are lost. */
export function createOpenEntries() {
  const entries = new Set<OpenEntry>()
  const { subscribe, tell } = createListeners()
  return {
    subscribe,
    all: () => [...entries],
    hasSome: () => entries.size > 0,
    isComing: () => [...entries].some(({ isComing }) => isComing),
    add: (entry: OpenEntry) => {
      entries.add(entry)
      tell()
      return () => {
        entries.delete(entry)
        tell()
      }
    },
  }
}
export type OpenEntries = ReturnType<typeof createOpenEntries>

export const OpenEntriesContext = createContext<OpenEntries | undefined>(undefined)

/** Reports the text of a field. Undefined if it is a value. */
export function useOpenEntry(label: ReactNode, text: string | undefined, isComing = false) {
  const entries = use(OpenEntriesContext)
  const name = typeof label === 'string' ? label : undefined
  useEffect(
    () => (text === undefined ? undefined : entries?.add({ label: name, text, isComing })),
    [entries, name, text, isComing],
  )
}
