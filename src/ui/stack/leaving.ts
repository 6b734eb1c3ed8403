import { useEffect, useId, useMemo, useSyncExternalStore } from 'react'
import { notify } from '../../core/notify.ts'
import { useTenant } from '../../core/tenant.tsx'
import { t } from '../../i18n/texts.ts'
import { createListeners } from '../../lib/listeners.ts'
import { plainText } from '../../lib/plainText.ts'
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

interface KeptInput {
  input: unknown
  isUnsaved: boolean
  /** Kept even if the browser closes. The input must be plain data. */
  isStored?: boolean
}

/** Text that was typed outside of forms, by place. It stays until the user signs out. */
let places = new Map<string, KeptInput>()

export const objectionOf = (stackId: string) => objections.get(stackId)?.objection
/** Whether a view must be asked before another page opens. */
export const hasObjections = (address?: string) => objectionsTo(address).length > 0
/** Whether a reload or the end of the session would lose unsaved text. */
export const hasUnsavedInput = () => hasObjections() || [...places.values()].some(({ isUnsaved }) => isUnsaved)
export const useHasUnsavedInput = () => useSyncExternalStore(subscribe, hasUnsavedInput)

const { subscribe, tell } = createListeners()

/** Each tab with unsaved text has an entry in the local storage, because other tabs may be suspended. */
const ENTRY = 'unsaved-words '

/** An entry contains the text that is kept if the browser closes, and the user who has typed it. */
interface SharedInput {
  user: string
  inputs: [key: string, kept: KeptInput][]
}
let currentUser = ''

/**
 * Shares with other tabs whether this one has unsaved text, and stores it: phones close the browser without asking.
 * Returns a function that stops it.
 */
export function shareUnsavedInput() {
  const entry = ENTRY + randomUuid()
  // The tab holds this lock until it closes or crashes. On plain http browsers offer no locks.
  void navigator.locks?.request(entry, () => new Promise(() => {}))
  const clear = () => localStorage.removeItem(entry)
  const share = () => {
    if (!hasUnsavedInput()) return clear()
    const inputs = [...places].filter(([, { isStored, isUnsaved }]) => isStored && isUnsaved)
    try {
      localStorage.setItem(entry, JSON.stringify({ user: currentUser, inputs } satisfies SharedInput))
    } catch {
      // The text is too long to be stored.
      localStorage.setItem(entry, '')
    }
  }
  const unsubscribe = subscribe(share)
  // If the page is visible, the user has agreed to lose the text.
  const leave = () => (document.visibilityState === 'visible' || !navigator.locks) && clear()
  addEventListener('pagehide', leave)
  // The browser can restore a page as it was.
  addEventListener('pageshow', share)
  return () => {
    clear()
    unsubscribe()
    removeEventListener('pagehide', leave)
    removeEventListener('pageshow', share)
  }
}

/** Restores the stored text of closed tabs, if this user has typed it. Nothing is sent: it is in its field again. */
export function restoreInput(user: string) {
  currentUser = user
  // An open tab still has its text and its lock.
  for (const entry of sharedEntries())
    void navigator.locks?.request(entry, { ifAvailable: true }, (lock) => {
      const stored = lock && localStorage.getItem(entry)
      if (stored) {
        const { user: author, inputs }: SharedInput = JSON.parse(stored)
        const lost = author === user ? inputs.filter(([key]) => !places.has(key)) : []
        for (const [key, kept] of lost) places.set(key, kept)
        if (lost.length) tell()
        for (const [, { input }] of lost) tellRestored(input)
      }
      if (lock) localStorage.removeItem(entry)
    })
}

/** The user may not remember where they were. */
function tellRestored(input: unknown) {
  const text = Object.values(input as object).find((value) => typeof value === 'string' && plainText(value))
  const start = plainText(text)?.slice(0, SHOWN)
  if (start) notify({ text: t('ALERTS.TEXT_RESTORED', { text: start }), variant: 'info', autoHideDuration: 15_000 })
}
/** In characters. */
const SHOWN = 100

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

/** Stores what was typed in a place without causing a render. With `isStored`, it is kept even if the browser closes. */
export function useInputKeeper<Input>(place: string, isStored = false) {
  const { activeTenant } = useTenant()
  // Keeps the map of the current user: a late call after signing out must not write into the next user's.
  const all = places
  return useMemo(() => {
    const key = `${activeTenant} ${place}`
    return {
      get: () => all.get(key)?.input as Input | undefined,
      keep: (input: Input | undefined, isUnsaved = input !== undefined) => {
        if (input === undefined) all.delete(key)
        else all.set(key, { input, isUnsaved, isStored })
        tell()
      },
    }
  }, [all, activeTenant, place, isStored])
}

/** Like `useState`, but the value is restored when the user returns to the place. */
export function useKeptInput<Input>(place: string, isStored = false) {
  const { get, keep } = useInputKeeper<Input>(place, isStored)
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
