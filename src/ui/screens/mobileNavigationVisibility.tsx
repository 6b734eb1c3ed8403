import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { useActivePathname } from '../../core/tenant.tsx'

interface MobileNavigationVisibility {
  visible: boolean
  show: () => void
  hide: () => void
}

const VisibilityContext = createContext<MobileNavigationVisibility>({ visible: true, show: () => {}, hide: () => {} })

/** Lets a page have the whole phone to itself for a while. */
export const useMobileNavigationVisibility = () => use(VisibilityContext)

export function MobileNavigationVisibilityProvider({ children }: { children: ReactNode }) {
  const [visible, setVisible] = useState(true)
  // The same ones for ever: whoever hides the bar in an effect must not show it again because it was hidden.
  const moves = useMemo(() => ({ show: () => setVisible(true), hide: () => setVisible(false) }), [])
  const value = useMemo(() => ({ visible, ...moves }), [visible, moves])
  return <VisibilityContext value={value}>{children}</VisibilityContext>
}

/** Whether a phone has the bar below the page: the lists of the Control Center and of a record need the room themselves. */
export const useShowMobileNavigation = () =>
  !/^\/(more|customers|suppliers|projects)\/(.*\/)?entity\//.test(useActivePathname().activePathname)
