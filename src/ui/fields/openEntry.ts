import { createContext, type ReactNode, use, useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { createListeners } from '../../lib/listeners.ts'
import { IsOpenContext } from '../layers/layers.tsx'

/** A text in a field that is not a value yet, such as "31.02.". */
interface OpenEntry {
  /** The name of the field. */
  name?: string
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
    /** The state of one field, or of all together. */
    stateOf: (name?: string): 'coming' | 'open' | undefined => {
      const found = [...entries].filter((entry) => !name || entry.name === name)
      return found.some(({ isComing }) => isComing) ? 'coming' : found.length ? 'open' : undefined
    },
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

/** Fields outside of forms report nothing. */
export const OpenEntriesContext = createContext({ ...createOpenEntries(), add: () => () => {} } as OpenEntries)

/** Whether the field, or any field of the surrounding form, has an open entry, and whether its value is on its way. */
export function useOpenEntryState(name?: string) {
  const { subscribe, stateOf } = use(OpenEntriesContext)
  return useSyncExternalStore(subscribe, () => stateOf(name))
}

interface Field {
  name?: string
  label?: ReactNode
}

/** Reports the text of a field. Undefined if it is a value. */
export function useOpenEntry({ name, label: shown }: Field, text: string | undefined, isComing = false) {
  const { add } = use(OpenEntriesContext)
  const isOpen = use(IsOpenContext)
  const label = typeof shown === 'string' ? shown : undefined
  useEffect(
    () => (text === undefined || !isOpen ? undefined : add({ name, label, text, isComing })),
    [add, name, label, text, isComing, isOpen],
  )
}

/** Calls `tell` with the texts that are still no values when the component disappears: "Due: 31.02." */
export function useTextsLeftOpen({ all }: OpenEntries, tell: (texts: string[]) => void) {
  const onUnmount = useEffectEvent(() => {
    const texts = all().map(({ label, text }) => [label, text.replaceAll('_', '')].filter(Boolean).join(': '))
    if (texts.length) tell(texts)
  })
  useEffect(() => () => onUnmount(), [])
}
