import { useEffect, useId, useMemo, useSyncExternalStore } from 'react'
import { useTenant } from '../../core/tenant.tsx'
import { createListeners } from '../../lib/listeners.ts'
import { randomUuid } from '../../lib/text.ts'

/** Returns whether a move is allowed. */
export type Objection = () => boolean | Promise<boolean>

interface Objector {
  objection: Objection
  /** The page whose text would be lost. Forms that open over it do no harm. */
  page?: string
}

/** The objections to leaving, one per view stack or page, the oldest first. */
const objections = new Map<string, Objector>()
/** The objections to opening an address, or all of them. */
const objectionsTo = (address = '') =>
  [...objections].filter(([, { page }]) => !page || !(address === page || address.startsWith(`${page}/details/`)))

/** Text that was typed outside of forms, by place. It stays until the user signs out. */
let places = new Map<string, { input: unknown; isUnsaved: boolean }>()

export const objectionOf = (stackId: string) => objections.get(stackId)?.objection
/** Whether a view must be asked before another page opens. */
export const hasObjections = (address?: string) => objectionsTo(address).length > 0
/** Whether a reload or the end of the session would lose unsaved text. */
export const hasUnsavedInput = () => hasObjections() || [...places.values()].some(({ isUnsaved }) => isUnsaved)
export const useHasUnsavedInput = () => useSyncExternalStore(subscribe, hasUnsavedInput)

const { subscribe, tell } = createListeners()

/** Each tab with unsaved text has an entry in the local storage, because other tabs may be suspended. */
const ENTRY = 'unsaved-words '

/** Shares with other tabs whether this one has unsaved text. Returns a function that stops it. */
export function shareUnsavedInput() {
  const entry = ENTRY + randomUuid()
  // The tab holds this lock until it closes or crashes. On plain http browsers offer no locks.
  void navigator.locks?.request(entry, () => new Promise(() => {}))
  const clear = () => localStorage.removeItem(entry)
  const share = () => (hasUnsavedInput() ? localStorage.setItem(entry, '') : clear())
  const unsubscribe = subscribe(share)
  addEventListener('pagehide', clear)
  // The browser can restore a page as it was.
  addEventListener('pageshow', share)
  return () => {
    clear()
    unsubscribe()
    removeEventListener('pagehide', clear)
    removeEventListener('pageshow', share)
  }
}

const sharedEntries = () => Object.keys(localStorage).filter((key) => key.startsWith(ENTRY))
export async function hasUnsavedInputInAnyTab() {
  const { held } = (await navigator.locks?.query()) ?? {}
  return sharedEntries().some((entry) => !held || held.some(({ name }) => name === entry))
}
/** Also removes the entries of tabs that have crashed. */
export const discardSharedInput = () => sharedEntries().forEach((key) => localStorage.removeItem(key))

export function setObjection(id: string, objection: Objection | null | undefined, page?: string) {
  if (objection) objections.set(id, { objection, page })
  else objections.delete(id)
  tell()
}

/** Asks all views, the topmost first. Their objections are removed if all agree. */
export async function allAgree(address?: string) {
  const asked = objectionsTo(address)
  for (const [, { objection }] of asked.toReversed()) if (!(await objection())) return false
  for (const [id] of asked) objections.delete(id)
  tell()
  return true
}

/** Stores what was typed in a place without causing a render. */
export function useInputKeeper<Input>(place: string) {
  const { activeTenant } = useTenant()
  // Keeps the map of the current user: a late call after signing out must not write into the next user's.
  const all = places
  return useMemo(() => {
    const key = `${activeTenant} ${place}`
    return {
      get: () => all.get(key)?.input as Input | undefined,
      keep: (input: Input | undefined, isUnsaved = input !== undefined) => {
        if (input === undefined) all.delete(key)
        else all.set(key, { input, isUnsaved })
        tell()
      },
    }
  }, [all, activeTenant, place])
}

/** Like `useState`, but the value is restored when the user returns to the place. */
export function useKeptInput<Input>(place: string) {
  const { get, keep } = useInputKeeper<Input>(place)
  return { input: useSyncExternalStore(subscribe, get), get, keep }
}

/**
 * Marks text as unsaved that is lost when the component unmounts, so that a reload or the end of the session does not
 * discard it.
 */
export function useUnsavedInput(isTyped: boolean) {
  const { keep } = useInputKeeper<boolean>(useId())
  useEffect(() => {
    if (!isTyped) return
    keep(true)
    return () => keep(undefined)
  }, [isTyped, keep])
}

/** Clears all texts when the user signs out. */
export function forgetInput() {
  places = new Map()
  tell()
}

/** The state of a navigation after which the same view stays open. */
export const KEEPS_VIEW = { keepsView: true }
