import type { ReactNode } from 'react'
import { MaskTabPanelContext, useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

interface Props {
  value: string
  className?: string
  children: ReactNode
}

/** What stands on a tab; only the active one exists. */
export function MaskTabPanel({ value, className = '', children }: Props) {
  const isActive = useMaskTabContext().value === value
  return (
    <MaskTabPanelContext value={value}>
      {isActive && (
        <div role="tabpanel" aria-labelledby={`tab-${value}`} className={`${css.panel} ${className}`}>
          {children}
        </div>
      )}
    </MaskTabPanelContext>
  )
}
