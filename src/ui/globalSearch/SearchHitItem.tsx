import { UserRound } from 'lucide-react'
import { SearchListItem, type SearchListItemProps } from '../lists/SearchListItem.tsx'
import { WebsiteFavicon } from '../look/WebsiteFavicon.tsx'
import { useScreens } from '../screens/screens.tsx'
import css from './GlobalSearch.module.css'
import type { SearchableEntity, SearchHit } from './useGlobalSearch.ts'

interface Props extends Omit<SearchListItemProps, 'title' | 'number' | 'website' | 'icon' | 'href'> {
  entity: SearchableEntity
  hit: SearchHit
}

/** A search result. It opens the file of the record, for a contact that of their company with the contact selected. */
export function SearchHitItem({ entity, hit, ...option }: Props) {
  const { recordPath } = useScreens()
  const { item, name, firstName, contactId } = hit
  const file = recordPath(entity, item.id)
  if (!contactId)
    return (
      <SearchListItem
        {...option}
        role="option"
        tabIndex={-1}
        href={file}
        title={name}
        number={item.number}
        icon={entity !== 'project' && <WebsiteFavicon website={item.website} />}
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
          {[name, firstName].filter(Boolean).join(' ')} <span className={css.company}>| {item.name}</span>
        </>
      }
      icon={<UserRound className={css.person} size="1rem" aria-hidden />}
    />
  )
}
