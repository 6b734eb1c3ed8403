import type { ComponentProps, ReactNode } from 'react'
import { ButtonOrLink } from '../buttons/link.tsx'
import { WebsiteFavicon } from '../look/WebsiteFavicon.tsx'
import css from './SearchListItem.module.css'

export interface SearchListItemProps extends Omit<ComponentProps<'a'>, 'title' | 'children' | 'type'> {
  title: ReactNode
  number?: string | number | null
  website?: string | null
  /** Replaces the icon of the website. */
  icon?: ReactNode
}

/** A search result; a link if it has an `href`. */
export function SearchListItem({ title, number, website, icon, className = '', ...target }: SearchListItemProps) {
  const shownNumber = String(number ?? '').trim()
  return (
    <ButtonOrLink {...target} className={`${css.item} ${className}`}>
      {icon ?? (website && <WebsiteFavicon website={website} />)}
      <span className={css.texts}>
        <span className={css.title}>{title}</span>
        {shownNumber && shownNumber !== '0' && <span className={css.number}>{shownNumber}</span>}
      </span>
    </ButtonOrLink>
  )
}
