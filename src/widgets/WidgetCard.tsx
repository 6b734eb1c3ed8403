import { ChevronDown, ChevronUp, GripVertical } from 'lucide-react'
import type { ReactNode } from 'react'
import { TenantLink } from '../core/tenant.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { SharedFailure } from '../ui/waiting/FailedAlert.tsx'
import { FailureGroup } from '../ui/waiting/failures.tsx'
import { Count } from './Count.tsx'
import css from './WidgetCard.module.css'

export interface WidgetCardProps {
  title: string
  /** Makes the title a link. */
  href?: string
  /** The number after the title. Hidden if it is 0. */
  count?: number
  /** Shown after the title, on a phone below it. */
  subtitle?: ReactNode
  /** Shown in the header after the title. They appear with the pointer or the focus, on touch screens always. */
  actions?: ReactNode
  collapsed?: boolean
  /** Without it the card cannot be collapsed. */
  onCollapsedChange?: (collapsed: boolean) => void
  /** The content is not loaded yet. */
  pending?: boolean
  /** The number could not be loaded. */
  failed?: boolean
  /** Repeats the request for the number. Only needed if the content does not offer it. */
  onTryAgain?: () => unknown
  /** Covers the whole card. */
  overlay?: ReactNode
  children?: ReactNode
}

/** The props that a page passes to a widget. */
export type WidgetState = Pick<WidgetCardProps, 'collapsed' | 'onCollapsedChange'>

/** The frame of every widget. In a grid, the title is the drag handle. */
export function WidgetCard({
  title,
  href,
  count,
  subtitle,
  actions,
  collapsed = false,
  onCollapsedChange,
  pending,
  failed,
  onTryAgain,
  overlay,
  children,
}: WidgetCardProps) {
  return (
    <section className={css.card} aria-label={title} aria-busy={pending}>
      <header className={css.head}>
        <div className={`${css.title} drag-handle`}>
          <h2 title={title}>{href ? <TenantLink to={href}>{title}</TenantLink> : title}</h2>
          {count !== undefined && <Count of={count} {...{ pending, failed, onTryAgain }} />}
          {subtitle && <div className={css.subtitle}>{subtitle}</div>}
          <GripVertical className={css.grip} size={16} aria-hidden />
        </div>
        <div className={css.actions}>
          {actions}
          {onCollapsedChange && (
            <IconButtonWithTooltip
              quiet
              icon={collapsed ? <ChevronDown size={20} /> : <ChevronUp size={20} />}
              tooltip={title}
              hideTooltip
              aria-expanded={!collapsed}
              onClick={() => onCollapsedChange(!collapsed)}
            />
          )}
        </div>
      </header>
      {!collapsed && children && (
        <div className={css.body}>
          <FailureGroup>
            <SharedFailure />
            {children}
          </FailureGroup>
        </div>
      )}
      {overlay}
    </section>
  )
}
