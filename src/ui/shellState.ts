import { createContext, use } from 'react'
import { ViewIndexContext } from './stack/StackProvider.tsx'

interface ShellOverlayState {
  /** A drawer that the address has opened lies over the page. */
  overlayActive: boolean
}

export const ShellOverlayStateContext = createContext<ShellOverlayState>({ overlayActive: false })
export const useShellOverlayState = () => use(ShellOverlayStateContext)

/** Whether such a drawer covers what asks: what is inside one is not covered by it. */
export function useIsCovered() {
  const isInDrawer = use(ViewIndexContext) !== undefined
  return useShellOverlayState().overlayActive && !isInDrawer
}

/** What links that are shared begin with, where the page's own address means nothing to others: in the phone app. */
export const ForcedShareBaseUrlContext = createContext<string | undefined>(undefined)
