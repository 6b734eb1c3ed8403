import { createContext, startTransition, use, useEffect, useState } from 'react'
import { ViewIndexContext } from './stack/StackProvider.tsx'

interface ShellOverlayState {
  /** A drawer that the address has opened lies over the page. */
  overlayActive: boolean
}

export const ShellOverlayStateContext = createContext<ShellOverlayState>({ overlayActive: false })
export const useShellOverlayState = () => use(ShellOverlayStateContext)

/**
 * True for the moment in which such a drawer is filled: nobody sees what changes below it, so it waits. What is inside
 * a drawer has none over it.
 */
export function useIsBeingCovered() {
  const isInDrawer = use(ViewIndexContext) !== undefined
  const isCovered = useShellOverlayState().overlayActive && !isInDrawer
  const [isOver, end] = useState(false)
  useEffect(() => {
    if (!isCovered) return
    const timer = setTimeout(() => startTransition(() => end(true)), FILLING)
    return () => {
      clearTimeout(timer)
      end(false)
    }
  }, [isCovered])
  return isCovered && !isOver
}

/** In ms: so long it can take on a slow machine. */
const FILLING = 800

/** What links that are shared begin with, where the page's own address means nothing to others: in the phone app. */
export const ForcedShareBaseUrlContext = createContext<string | undefined>(undefined)
