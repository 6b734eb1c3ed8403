import { createContext, type ReactNode, use, useMemo, useState } from 'react'

interface Overlay {
  show: (element: ReactNode) => void
  clear: () => void
}

const OverlayContext = createContext<Overlay>({ show: () => {}, clear: () => {} })
export const useOverlay = () => use(OverlayContext)

/** Holds one element that lies over the page. */
export function OverlayProvider({ children }: { children: ReactNode }) {
  const [element, show] = useState<ReactNode>(null)
  const overlay = useMemo(() => ({ show, clear: () => show(null) }), [])
  return (
    <OverlayContext value={overlay}>
      {element}
      {children}
    </OverlayContext>
  )
}
