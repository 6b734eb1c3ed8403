/*
 * Connects the global search field to the current page and to the search history. The pathname
 * picks the kind of record to start with, the history supplies a short list for each kind, and a
 * chosen result goes back into that history.
 */
import { useActivePathname } from '../core/tenant.tsx'
import { useSearchHistory } from '../data/searchHistory.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { GlobalSearchField } from '../ui/globalSearch/GlobalSearchField.tsx'
import { type SearchableEntity, searchableEntities } from '../ui/globalSearch/useGlobalSearch.ts'
import { sections } from '../ui/screens/sections.ts'
import { SearchActions } from './SearchActions.tsx'

/** The number of last used records of each kind. */
const LAST_USED = 3

/**
 * Calls `make` once per searchable entity. The cast brings back the exact key type, which
 * `Object.fromEntries` widens to string.
 */
const forEach = <T,>(make: (entity: SearchableEntity) => T) =>
  Object.fromEntries(searchableEntities.map((entity) => [entity, make(entity)])) as Record<SearchableEntity, T>

/**
 * Built once on loading, so a render of the header passes the same elements again.
 */
const footers = forEach((entity) => <SearchActions entity={entity} />)

/** The search in the header. It starts with the kind of record that the page shows. */
export function HeaderSearch() {
  // On a page outside the searchable sections, `find` below gives undefined and no kind is preset.
  const { activePathname } = useActivePathname()
  const { lastSearchItems, saveSearchItem } = useSearchHistory()
  return (
    <GlobalSearchField
      hasRoom={useIsScreenFrom('xl')}
      defaultEntity={searchableEntities.find((entity) => activePathname.startsWith(`/${sections[entity].segment}`))}
      lastUsedItemsMap={forEach((entity) => lastSearchItems[entity]?.slice(0, LAST_USED))}
      footerMap={footers}
      onElementSelected={(item, entity) => saveSearchItem(entity, item)}
    />
  )
}
