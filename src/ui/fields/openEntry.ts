import { createContext, type ReactNode, use, useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { notify } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { createListeners } from '../../lib/listeners.ts'
import { IsOpenContext } from '../layers/layers.tsx'

/** A text in a field that is not a value yet, such as "31.02." or a search without an answer. */
interface OpenEntry {
  /** The name of the field. */
  name?: string
  label?: string
  /** Undefined if the program fills in the field, for example the city of a typed postal code. */
  text?: string
  /** Why the text is no value. Undefined while the user is typing. */
  mistake?: string
  /** The answer that provides the value is on its way. */
  isComing?: boolean
}

/** How long a save waits for the next answer, in milliseconds. */
const PATIENCE = 3000

/** The open entries of a form. They stop a save, and the user is asked or told before they are lost. */
export function createOpenEntries() {
  const entries = new Set<OpenEntry>()
  const { subscribe, tell } = createListeners()
  /** The state of one field, or of all together. */
  const stateOf = (name?: string): 'coming' | 'open' | undefined => {
    const found = [...entries].filter((entry) => !name || entry.name === name)
    return found.some(({ isComing }) => isComing) ? 'coming' : found.length ? 'open' : undefined
  }
  const all = () => [...entries].filter(({ text }) => text !== undefined)
  const arrival = () => {
    let end = () => {}
    let timer: ReturnType<typeof setTimeout>
    return new Promise<void>((resolve) => {
      const check = () => {
        clearTimeout(timer)
        timer = setTimeout(resolve, PATIENCE)
        // Waits for the whole change: React removes an entry before it adds its next state.
        queueMicrotask(() => stateOf() !== 'coming' && resolve())
      }
      end = subscribe(check)
      check()
    }).finally(() => end())
  }
  return {
    subscribe,
    stateOf,
    /** The entries with a text. */
    all,
    /** Waits for the answers. Returns false if a text that the user has left is still no value, and tells them why. */
    settle: async () => {
      await arrival()
      const left = all().find(({ mistake, isComing }) => mistake || isComing)
      if (left) notify({ text: `${textOf(left)}: ${left.mistake ?? t('COMMON.LOADING')}`, variant: 'error' })
      return !left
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

/** The text with the label of its field: "Due: 31.02." */
const textOf = ({ label, text }: OpenEntry) => [label, text].filter(Boolean).join(': ')

export type OpenEntries = ReturnType<typeof createOpenEntries>

/** Fields outside of forms report nothing. */
export const OpenEntriesContext = createContext({ ...createOpenEntries(), add: () => () => {} } as OpenEntries)

/** Whether the field, or any field of the surrounding form, has an open entry, and whether its value is on its way. */
export function useOpenEntryState(name?: string) {
  const { subscribe, stateOf } = use(OpenEntriesContext)
  return useSyncExternalStore(subscribe, () => stateOf(name))
}

export interface EntryField {
  name?: string
  label?: ReactNode
}

/** Reports the text of a field. Undefined if it is a value. */
export function useOpenEntry(
  { name, label: shown }: EntryField,
  text: string | undefined,
  { mistake, isComing }: Pick<OpenEntry, 'mistake' | 'isComing'> = {},
) {
  const { add } = use(OpenEntriesContext)
  const isOpen = use(IsOpenContext)
  const label = typeof shown === 'string' ? shown : undefined
  useEffect(
    () => (text === undefined || !isOpen ? undefined : add({ name, label, text, mistake, isComing })),
    [add, name, label, text, mistake, isComing, isOpen],
  )
}

/** Calls `tell` with the texts that are still no values when the component disappears. */
export function useTextsLeftOpen({ all }: OpenEntries, tell: (texts: string[]) => void) {
  const onUnmount = useEffectEvent(() => {
    const texts = all().map(textOf)
    if (texts.length) tell(texts)
  })
  useEffect(() => () => onUnmount(), [])
}
