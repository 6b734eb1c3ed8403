import { Capacitor } from '@capacitor/core'
import type { ReactNode } from 'react'
import { useIsScreenFrom } from '../lib/dom.ts'
import { useShowMobileNavigation } from '../ui/screens/mobileNavigationVisibility.tsx'
import { Later, lazyImport, MissingUnseen } from '../ui/waiting/lazy.tsx'
import { AppHeader } from './AppHeader.tsx'
import css from './MainLayout.module.css'
import { MobileNavigation } from './MobileNavigation.tsx'
import { PullToRefresh } from './PullToRefresh.tsx'
import { useReleaseNotesAfterUpdate } from './releaseNotes/useReleaseNotes.ts'

const DragLayer = lazyImport(() => import('./dragLayer/DragLayer.tsx'), 'DragLayer', MissingUnseen)

const isPhoneApp = Capacitor.isNativePlatform()

/** A constant, so that a page change does not redraw it. */
const header = <AppHeader />

/** The frame of every page: a header on top, or a navigation bar at the bottom on phones. */
export function MainLayout({ children }: { children: ReactNode }) {
  const isWide = useIsScreenFrom('md')
  const hasBar = useShowMobileNavigation()
  useReleaseNotesAfterUpdate()
  // `main` must keep its position in the tree: otherwise turning a tablet would reset the page.
  return (
    <>
      {isWide && header}
      <main className={css.page} data-frame={isWide ? 'header' : hasBar ? 'bar' : undefined}>
        {isPhoneApp ? <PullToRefresh>{children}</PullToRefresh> : children}
      </main>
      {!isWide && hasBar && <MobileNavigation />}
      <Later>
        <DragLayer />
      </Later>
    </>
  )
}
