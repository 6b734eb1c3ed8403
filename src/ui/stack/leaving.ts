import { useEffect, useId, useMemo, useSyncExternalStore } from 'react'
import { useTenant } from '../../core/tenant.tsx'
import { createListeners } from '../../lib/listeners.ts'
import { randomUuid } from '../../lib/text.ts'

/** Returns whether a move is allowed. */
export type Objection = () => boolean | Promise<boolean>

/** The objections to leaving, one per view stack, the oldest first. */
const objections = new Map<string, Objection>()

/** Text that was typed outside of forms, by place. It stays until the user signs out. */
let places = new Map<string, { input: unknown; isUnsaved: boolean }>()

export const objectionOf = (stackId: string) => objections.get(stackId)
/** Whether a view must be asked before another page opens. */
export const hasObjections = () => objections.size > 0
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

export function setObjection(stackId: string, objection: Objection | null | undefined) {
  if (objection) objections.set(stackId, objection)
  else objections.delete(stackId)
  tell()
}

/** Asks all views, the topmost first. Their objections are removed if all agree. */
export async function allAgree() {
  for (const objection of [...objections.values()].reverse()) if (!(await objection())) return false
  objections.clear()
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
