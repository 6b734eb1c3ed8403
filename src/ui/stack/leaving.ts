import { useSyncExternalStore } from 'react'
import { createListeners } from '../../lib/listeners.ts'

/** Says whether a move may go ahead. */
export type Objection = () => boolean | Promise<boolean>

/** Who objects to leaving, one a view stack, the first to do so first. */
const objections = new Map<string, Objection>()

export const objectionOf = (stackId: string) => objections.get(stackId)
/** Whether something that was typed anywhere on this page would be lost with it. */
export const hasObjections = () => objections.size > 0
export const useHasObjections = () => useSyncExternalStore(subscribe, hasObjections)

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

/** Marks a change of the address after which the same view stays open. */
export const KEEPS_VIEW = { keepsView: true }
