import { createContext, use } from 'react'

interface ShellOverlayState {
  /** A drawer that the address has opened lies over the page. */
  overlayActive: boolean
  /** What links that are shared begin with, where the page's own address means nothing to others: in the phone app. */
  forcedShareBaseUrl?: string
}

export const ShellOverlayStateContext = createContext<ShellOverlayState>({ overlayActive: false })
export const useShellOverlayState = () => use(ShellOverlayStateContext)
