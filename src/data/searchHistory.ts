import { useCallback } from 'react'
import { type SearchHistoryEntry, SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import { businessPartnerEntity } from '../model/objectTypes.ts'
import type { AnyRecord } from './request.ts'

export const searchHistoryEntities = ['customer', 'supplier', 'project', 'article'] as const
type SearchHistoryEntity = (typeof searchHistoryEntities)[number]

type Item = Omit<SearchHistoryEntry, 'lastUsed'>

/** The maximum per entity. */
const SEARCH_HISTORY_LIMIT = 10

/** The records that the user has chosen or opened last, newest first. */
export function useSearchHistory() {
  const { value, set } = useSetting(SettingsCatalogue.searchHistory())
  const latest = useLatest({ value, set })

  const save = useCallback(
    (items: readonly (readonly [SearchHistoryEntity, Item])[]) => {
      if (!items.length) return
      const history = { customer: [], supplier: [], project: [], article: [], ...latest.current.value }
      for (const [entity, item] of items) {
        const isSame = ({ id }: SearchHistoryEntry) => String(id) === item.id
        const known = history[entity].find(isSame)
        const others = history[entity].filter((entry) => !isSame(entry))
        // Some records contain their project without its number.
        const number = item.number || (known?.number ?? '')
        history[entity] = [{ ...known, ...item, number, lastUsed: Date.now() }, ...others].slice(
          0,
          SEARCH_HISTORY_LIMIT,
        )
      }
      // If the request fails, the change stays in memory.
      void latest.current.set(history)
    },
    [latest],
  )
  const saveSearchItem = useCallback((entity: SearchHistoryEntity, item: Item) => save([[entity, item]]), [save])
  /** Adds the company and the project of a new record. */
  const saveSearchItemFromEnityData = useCallback(
    ({ businessPartner, businessPartnerType: type = businessPartner?.businessPartnerType, project }: AnyRecord) =>
      save([
        ...(businessPartner?.data
          ? [[businessPartnerEntity({ businessPartnerType: type }), itemOf(businessPartner.data)] as const]
          : []),
        ...(project ? [['project', itemOf(project)] as const] : []),
      ]),
    [save],
  )
  /** Removes deleted records from the suggestions. */
  const forget = useCallback(
    (entity: EntityType, ids: readonly (number | string)[]) => {
      const history = latest.current.value
      const gone = ids.map(String)
      const remaining = history[entity]?.filter(({ id }) => !gone.includes(String(id)))
      if (remaining && remaining.length < history[entity]!.length)
        void latest.current.set({ ...history, [entity]: remaining })
    },
    [latest],
  )
  return { lastSearchItems: value, saveSearchItem, saveSearchItemFromEnityData, forget }
}

const itemOf = ({ id, number, name }: AnyRecord): Item => ({
  id: String(id),
  number: String(number ?? ''),
  name: name ?? '',
})
