import { UserRound } from 'lucide-react'
import { HighlightedMatch } from '../lists/HighlightedMatch.tsx'
import { SearchListItem, type SearchListItemProps } from '../lists/SearchListItem.tsx'
import { getSearchMatch } from '../lists/searchMatch.ts'
import { WebsiteFavicon } from '../look/WebsiteFavicon.tsx'
import { useScreens } from '../screens/screens.tsx'
import css from './GlobalSearch.module.css'
import type { SearchableEntity, SearchHit } from './useGlobalSearch.ts'

interface Props extends Omit<SearchListItemProps, 'title' | 'number' | 'website' | 'icon' | 'href'> {
  entity: SearchableEntity
  hit: SearchHit
  /** The searched text, which is highlighted in the name. */
  query: string
}

/** A search result. It opens the file of the record, for a contact that of their company with the contact selected. */
export function SearchHitItem({ entity, hit, query, ...option }: Props) {
  const { recordPath } = useScreens()
  const { item, name, firstName, contactId } = hit
  const file = recordPath(entity, item.id)
  const found = (text?: string | null) => <HighlightedMatch result={getSearchMatch(text ?? '', query.trim())} />
  if (!contactId)
    return (
      <SearchListItem
        {...option}
        role="option"
        tabIndex={-1}
        href={file}
        title={found(name)}
        number={item.number}
        icon={<WebsiteFavicon website={item.website} name={item.name} />}
      />
    )
  return (
    <SearchListItem
      {...option}
      role="option"
      tabIndex={-1}
      href={file && `${file}?contact=${contactId}`}
      title={
        <>
          {found([name, firstName].filter(Boolean).join(' '))}{' '}
          <span className={css.company}>
            <span>| </span>
            {item.name}
          </span>
        </>
      }
      icon={
        <span className={css.person} data-initials={`${name?.[0] ?? ''}${firstName?.[0] ?? ''}`} aria-hidden>
          <UserRound size="1rem" />
        </span>
      }
    />
  )
}
