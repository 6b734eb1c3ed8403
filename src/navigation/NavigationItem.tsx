/*
 * Draws one navigation link that knows its tenant and marks the current page through
 * `aria-current`. Mouse handlers are passed on to the link unchanged, and the browser's own
 * dragging of links is turned off.
 */
import type { MouseEventHandler, ReactNode } from 'react'
import { TenantLink } from '../core/tenant.tsx'
import css from './NavigationItem.module.css'

interface Props {
  title: ReactNode
  href: string
  active?: boolean
  onClick?: MouseEventHandler<HTMLAnchorElement>
  onContextMenu?: MouseEventHandler<HTMLAnchorElement>
}

export function NavigationItem({ title, href, active, ...handlers }: Props) {
  return (
    <div className={css.item}>
      <TenantLink
        {...handlers}
        draggable={false}
        to={href}
        className={css.link}
        aria-current={active ? 'page' : undefined}
      >
        {title}
      </TenantLink>
    </div>
  )
}
