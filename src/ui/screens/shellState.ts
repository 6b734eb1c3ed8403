import { createContext, startTransition, use, useEffect, useState } from 'react'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { ViewIndexContext } from '../stack/StackProvider.tsx'

interface ShellOverlayState {
  /** A drawer with its own address lies over the page. */
  overlayActive: boolean
}

export const ShellOverlayStateContext = createContext<ShellOverlayState>({ overlayActive: false })
const useShellOverlayState = () => use(ShellOverlayStateContext)

/**
 * True while such a drawer is loading: the page below it is hidden, so its updates can wait until the browser is idle.
 * False inside a drawer.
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

/** In ms. Before that, the browser may be idle only because it waits for a response. */
const FILLING = 800

/** The start of shared links. Set only in the phone app, where the page's own address is useless to others. */
export const ForcedShareBaseUrlContext = createContext<string | undefined>(undefined)
