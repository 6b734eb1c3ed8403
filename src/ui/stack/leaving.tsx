import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { useBlocker } from 'react-router'

/** Says whether a move may go ahead. */
export type Objection = () => boolean | Promise<boolean>

/** Who objects to leaving, one a view stack, the first to do so first. */
const objections = new Map<string, Objection>()
const listeners = new Set<() => void>()

export const objectionOf = (stackId: string) => objections.get(stackId)

export function setObjection(stackId: string, objection: Objection | null | undefined) {
  if (objections.get(stackId) === (objection ?? undefined)) return
  if (objection) objections.set(stackId, objection)
  else objections.delete(stackId)
  for (const listener of listeners) listener()
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
const firstObjector = () => objections.keys().next().value

/** Marks a change of the address after which the same view stays open. */
export const KEEPS_VIEW = { keepsView: true }

/**
 * Asks before a link, the browser's Back, a reload or a closed tab takes unsaved changes with it. The router knows
 * only one blocker, so the first stack that objects stands there for all.
 */
export function LeavingGuard({ stackId }: { stackId: string }) {
  return useSyncExternalStore(subscribe, firstObjector) === stackId && <Guard />
}

function Guard() {
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    const keepsView = historyAction === 'REPLACE' && nextLocation.state?.keepsView
    // Pickers put steps of their own into the history: those keep the path.
    return objections.size > 0 && currentLocation.pathname !== nextLocation.pathname && !keepsView
  })
  const answer = useEffectEvent((leave: boolean) => {
    if (blocker.state !== 'blocked') return
    if (!leave) return blocker.reset()
    blocker.proceed()
    for (const stackId of [...objections.keys()]) setObjection(stackId, null)
  })
  useEffect(() => {
    if (blocker.state === 'blocked') void allAgree().then((leave) => answer(leave))
  }, [blocker.state])

  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [])
  return null
}

/** The view on top is asked first. */
async function allAgree() {
  for (const objection of [...objections.values()].reverse()) if (!(await objection())) return false
  return true
}
