import { Activity, type ReactNode, Suspense } from 'react'
import { MaskTabPanelContext, useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

interface Props {
  value: string
  className?: string
  children: ReactNode
}

/**
 * What stands on a tab. The others are drawn unseen when nothing else is to do, so that they are there at once, and keep
 * what was begun in them; their effects run only while they are seen.
 */
export function MaskTabPanel({ value, className = '', children }: Props) {
  const isActive = useMaskTabContext().value === value
  return (
    <MaskTabPanelContext value={value}>
      <Activity mode={isActive ? 'visible' : 'hidden'}>
        <div
          role="tabpanel"
          aria-labelledby={`tab-${value}`}
          hidden={!isActive}
          className={`${css.panel} ${className}`}
        >
          {/* What loads its code waits here: the library fails where a hidden tab itself has to wait. */}
          <Suspense>{children}</Suspense>
        </div>
      </Activity>
    </MaskTabPanelContext>
  )
}
