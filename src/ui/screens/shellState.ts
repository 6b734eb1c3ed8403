import { createContext, startTransition, use, useEffect, useState } from 'react'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { ViewIndexContext } from '../stack/StackProvider.tsx'

interface ShellOverlayState {
  /** A drawer that the address has opened lies over the page. */
  overlayActive: boolean
}

export const ShellOverlayStateContext = createContext<ShellOverlayState>({ overlayActive: false })
const useShellOverlayState = () => use(ShellOverlayStateContext)

/**
 * True while such a drawer is being filled: nobody sees what changes below it, so it waits until there is nothing else
 * to do. What is inside a drawer has none over it.
 */
export function useIsBeingCovered() {
  const isInDrawer = use(ViewIndexContext) !== undefined
  const isCovered = useShellOverlayState().overlayActive && !isInDrawer
  const [isOver, end] = useState(false)
  useEffect(() => {
    if (!isCovered) return
    const callOff = inSpareMoment(() => startTransition(() => end(true)), FILLING)
    return () => {
      callOff()
      end(false)
    }
  }, [isCovered])
  return isCovered && !isOver
}

/** In ms: until then the browser may only seem to have time, while an answer is on its way. */
const FILLING = 800

/** What links that are shared begin with, where the page's own address means nothing to others: in the phone app. */
export const ForcedShareBaseUrlContext = createContext<string | undefined>(undefined)
