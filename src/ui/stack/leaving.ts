import { useEffect, useId, useMemo, useSyncExternalStore } from 'react'
import { useTenant } from '../../core/tenant.tsx'
import { createListeners } from '../../lib/listeners.ts'

/** Says whether a move may go ahead. */
export type Objection = () => boolean | Promise<boolean>

/** Who objects to leaving, one a view stack, the first to do so first. */
const objections = new Map<string, Objection>()

/** What was typed outside of forms and waits for whoever comes back to its place, for as long as he is signed in. */
let places = new Map<string, { words: unknown; isUnsaved: boolean }>()

export const objectionOf = (stackId: string) => objections.get(stackId)
/** Whether somebody has to be asked before another page opens. */
export const hasObjections = () => objections.size > 0
/** Whether something that was typed anywhere would be lost with this page: by a reload, or with the session. */
export const hasUnsavedWords = () => hasObjections() || [...places.values()].some(({ isUnsaved }) => isUnsaved)
export const useHasUnsavedWords = () => useSyncExternalStore(subscribe, hasUnsavedWords)

const { subscribe, tell } = createListeners()

export function setObjection(stackId: string, objection: Objection | null | undefined) {
  if (objection) objections.set(stackId, objection)
  else objections.delete(stackId)
  tell()
}

/** The view on top is asked first. Who lets the page go has nothing more to say. */
export async function allAgree() {
  for (const objection of [...objections.values()].reverse()) if (!(await objection())) return false
  objections.clear()
  tell()
  return true
}

/** For what saves itself, or keeps what was typed in its own place: it does not draw anything anew. */
export function useWordKeeper<Words>(place: string) {
  const { activeTenant } = useTenant()
  // Whatever is still on its way when somebody signs out must not reach the next one.
  const all = places
  return useMemo(() => {
    const key = `${activeTenant} ${place}`
    return {
      get: () => all.get(key)?.words as Words | undefined,
      keep: (words: Words | undefined, isUnsaved = words !== undefined) => {
        if (words === undefined) all.delete(key)
        else all.set(key, { words, isUnsaved })
        tell()
      },
    }
  }, [all, activeTenant, place])
}

/** Like a state, but found again by whoever comes back to the place. */
export function useKeptWords<Words>(place: string) {
  const { get, keep } = useWordKeeper<Words>(place)
  return { words: useSyncExternalStore(subscribe, get), get, keep }
}

/** For words that are gone with their place, but should not go with the page or the session. */
export function useUnsavedWords(isTyped: boolean) {
  const { keep } = useWordKeeper<boolean>(useId())
  useEffect(() => {
    if (!isTyped) return
    keep(true)
    return () => keep(undefined)
  }, [isTyped, keep])
}

/** Nobody finds anything of the one before him. */
export function forgetWords() {
  places = new Map()
  tell()
}

/** Marks a change of the address after which the same view stays open. */
export const KEEPS_VIEW = { keepsView: true }
