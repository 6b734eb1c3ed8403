import { ChevronDown, ChevronUp, GripVertical } from 'lucide-react'
import type { ReactNode } from 'react'
import { TenantLink } from '../core/tenant.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { Count } from './Count.tsx'
import css from './WidgetCard.module.css'

export interface WidgetCardProps {
  title: string
  /** Makes the title a link. */
  href?: string
  /** How many there are; nothing is said of none. */
  count?: number
  /** Stands right behind the title, quieter; on a phone below it. */
  subtitle?: ReactNode
  /** Stands in the head, behind the title. */
  actions?: ReactNode
  collapsed?: boolean
  /** Without it the card cannot be collapsed. */
  onCollapsedChange?: (collapsed: boolean) => void
  /** It fills its place instead of being as high as what is in it. */
  fills?: boolean
  /** Lies over the whole card. */
  overlay?: ReactNode
  children?: ReactNode
}

/** What the page of a widget tells it. */
export type WidgetState = Pick<WidgetCardProps, 'collapsed' | 'onCollapsedChange'>

/** The frame of every widget. In a grid it is carried by its title. */
export function WidgetCard({
  title,
  href,
  count,
  subtitle,
  actions,
  collapsed = false,
  onCollapsedChange,
  fills,
  overlay,
  children,
}: WidgetCardProps) {
  return (
    <section className={css.card} aria-label={title} data-fills={fills && !collapsed ? '' : undefined}>
      <header className={css.head}>
        <div className={`${css.title} drag-handle`}>
          <h2 title={title}>{href ? <TenantLink to={href}>{title}</TenantLink> : title}</h2>
          {!!count && <Count of={count} />}
          {subtitle && <div className={css.subtitle}>{subtitle}</div>}
          <GripVertical className={css.grip} size={16} aria-hidden />
        </div>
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
      </header>
      {!collapsed && children && <div className={css.body}>{children}</div>}
      {overlay}
    </section>
  )
}
