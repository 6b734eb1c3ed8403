import { useSearchHistory } from '../data/searchHistory.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import { itemOf, type SearchableEntity, type SearchItem } from '../ui/globalSearch/useGlobalSearch.ts'
import { SearchListItem } from '../ui/lists/SearchListItem.tsx'
import { WebsiteFavicon } from '../ui/look/WebsiteFavicon.tsx'
import { useScreens } from '../ui/screens/screens.tsx'
import css from './SearchPage.module.css'

/** On a phone, the style sheet shows only the first three. */
const SHOWN = 6

interface Props {
  entity: SearchableEntity
  onSelected: (item: SearchItem) => void
}

export function LastHits({ entity, onSelected }: Props) {
  const t = useT()
  const { recordPath } = useScreens()
  const items = useLastHitRecords(entity).slice(0, SHOWN)
  if (!items.length) return null
  return (
    <>
      <h2 className={css.title}>{t('CUSTOMER.LAST_HITS')}</h2>
      {items.map((item) => (
        <SearchListItem
          key={item.id}
          className={css.hit}
          href={recordPath(entity, item.id)}
          title={item.name}
          number={item.number}
          icon={<WebsiteFavicon website={item.website} name={item.name} />}
          onClick={() => onSelected(item)}
        />
      ))}
    </>
  )
}

/** The last opened records. Shows the remembered data until the current data has loaded. */
function useLastHitRecords(entity: SearchableEntity): SearchItem[] {
  const remembered = useSearchHistory().lastSearchItems[entity] ?? []
  const ids = remembered.map(({ id }) => String(id)).filter(Boolean)
  const { data, pending } = useDataProvider({
    untyped: true,
    live: true,
    entity,
    data: { id: null, number: null, name: null, ...(entity !== 'project' && { website: null }) },
    filter: [{ id: { $in: ids } }],
    skip: !ids.length,
  })
  if (pending) return remembered
  const records = new Map(data.map((row) => [String(row?.id), row]))
  return [...new Set(ids)].flatMap((id) => {
    const record = records.get(id)
    return record ? [itemOf(record)] : []
  })
}
