import { Activity, type ReactNode, Suspense, useState } from 'react'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { MaskTabPanelContext, useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

interface Props {
  value: string
  className?: string
  children: ReactNode
}

/**
 * The content of a tab. Hidden tabs are rendered when the browser is idle, so that they open immediately, and keep
 * their state. Their effects only run while they are visible, and until the choices made there have arrived.
 */
export function MaskTabPanel({ value, className = '', children }: Props) {
  const isActive = useMaskTabContext().value === value
  const isComing = useOpenEntryState() === 'coming'
  const [isRunning, setRunning] = useState(isActive)
  if (isActive !== isRunning && (isActive || !isComing)) setRunning(isActive)
  return (
    <MaskTabPanelContext value={value}>
      <Activity mode={isRunning ? 'visible' : 'hidden'}>
        <div
          role="tabpanel"
          aria-labelledby={`tab-${value}`}
          hidden={!isActive}
          className={`${css.panel} ${className}`}
        >
          {/* Lazy content needs its own boundary: React fails if the hidden tab itself suspends. */}
          <Suspense>{children}</Suspense>
        </div>
      </Activity>
    </MaskTabPanelContext>
  )
}
