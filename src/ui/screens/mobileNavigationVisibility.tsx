import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { useActivePathname } from '../../core/tenant.tsx'

interface MobileNavigationVisibility {
  visible: boolean
  show: () => void
  hide: () => void
}

const VisibilityContext = createContext<MobileNavigationVisibility>({ visible: true, show: () => {}, hide: () => {} })

/** Lets a page hide the bottom navigation on a phone. */
export const useMobileNavigationVisibility = () => use(VisibilityContext)

export function MobileNavigationVisibilityProvider({ children }: { children: ReactNode }) {
  const [visible, setVisible] = useState(true)
  // Constant functions: an effect that hides the bar must not run again because the bar is hidden.
  const moves = useMemo(() => ({ show: () => setVisible(true), hide: () => setVisible(false) }), [])
  const value = useMemo(() => ({ visible, ...moves }), [visible, moves])
  return <VisibilityContext value={value}>{children}</VisibilityContext>
}

/** Whether a phone shows the bottom navigation. Lists of the Control Center and of a record need its space. */
export const useShowMobileNavigation = () =>
  !/^\/(more|customers|suppliers|projects)\/(.*\/)?entity\//.test(useActivePathname().activePathname)
