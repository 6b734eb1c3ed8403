import { useRef, useState } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useFavoritesRegister } from '../data/favorites.ts'
import { useReadRecords } from '../data/readRecords.ts'
import type { AnyRecord, AnyRequest, DataFilter } from '../data/request.ts'
import { searchHistoryEntities, useSearchHistory } from '../data/searchHistory.ts'
import { type DataProviderResult, useDataProvider } from '../data/useDataProvider.ts'
import { sortedByName } from '../i18n/sorting.ts'
import { isEqual } from '../lib/equal.ts'
import { useGroupedPickerItems } from './groupedItems.ts'
import {
  buildPickerRequest,
  excludeItems,
  type FixedDataSet,
  getPickerItemKey,
  matchesWords,
  type PickerFilterConfig,
  type PickerTabConfig,
  searchFilter,
  settingsFiltersToQuery,
} from './picker.ts'

interface Options {
  tab: PickerTabConfig
  tabIndex: number
  /** The text as typed. */
  search: string
  onlyFavorites: boolean
  filterConfig?: PickerFilterConfig | null
  suppressFilter?: boolean
  vars?: AnyRequest['vars']
}

type Item = AnyRecord | null

const PAGE_SIZE = 100
const MOST_EXACT = 5
/** The number of rows shown beyond the loaded ones, so that the user can scroll on. */
const ROWS_AHEAD = 3
const SHOWN_HISTORY = 5

/** The items of a picker tab: records of the server, fixed items, or the values of a table column. */
export function usePickerItems({ tab, tabIndex, search, onlyFavorites, filterConfig, suppressFilter, vars }: Options) {
  const { entity, fixedDataSet } = tab
  // Fields show percentages as "7 %". The favourites are shown without the typed text.
  const query = onlyFavorites ? '' : search.trim().replace(/\s*%$/, '')
  const { filters, sortBy } = useStoredSettings(tab)
  const history = useShownHistory(tab, !query && !filterConfig && !onlyFavorites)

  const grouped = useGroupedPickerItems(
    filterConfig && !fixedDataSet
      ? { ...filterConfig, ...pick(tab), sortBy: sortBy ?? 'name', settingsFilters: filters, query }
      : undefined,
  )
  const hasOwnItems = !entity || !!fixedDataSet || !!filterConfig
  const options = { tab, query, onlyFavorites, vars, filters, sortBy }
  const first = useFirstOnes(options, history)
  const recent = tab.offeredFirst ? none : history
  const request = useRequest({ ...options, history: recent })
  const loaded = useDataProvider({ ...request, skip: hasOwnItems }, PAGE_SIZE)
  const second = useSecondSearch({ tab, query: hasOwnItems ? '' : query, request, loaded })
  const answer = second.isByWords ? second : loaded
  const isOfTab = useIsAnsweredFor(tabIndex, answer.pending || first.pending)
  const loadMore = useOneLoadAtATime()
  const { isFavorite } = useFavoritesRegister()

  if (fixedDataSet) {
    const wanted = suppressFilter ? '' : query
    const found = withMeantFirst(fixedItems(tab, fixedDataSet, wanted), [], tab, wanted)
    const items = onlyFavorites && entity ? found.filter((item) => item && isFavorite(entity, item.id)) : found
    const isFiltered = onlyFavorites || (!suppressFilter && !!search)
    return {
      items,
      total: isFiltered ? items.length : (fixedDataSet.total ?? items.length),
      pending: !!(fixedDataSet.pending ?? fixedDataSet.loading),
      retry: fixedDataSet.failed ? () => void fixedDataSet.refetch?.() : undefined,
      loadMore: () => {},
    }
  }
  if (filterConfig)
    return {
      items: withMeantFirst(grouped.nodes as Item[], [], tab, query),
      counts: grouped.counts,
      total: capped(grouped.totalCount, grouped.nodes.length),
      pending: grouped.loading,
      retry: grouped.retry,
      loadMore: () => loadMore(grouped.fetchMore),
    }
  const { data, ...result } = tab.transformResponse?.(answer) ?? {
    ...answer,
    data: withLastOnes(inHistoryOrder(answer.data, recent), tab.isOfferedLast),
  }
  const all = [...first.data, ...excludeItems(data, first.data)]
  const exact = second.isByWords ? [] : second.data
  const items = isOfTab && !result.failed ? withMeantFirst(all, exact, tab, query, first.data) : []
  return {
    items,
    total: items.length && capped(result.total, items.length),
    pending: result.pending || second.pending || first.pending,
    retry: result.failed ? () => void result.refetch() : undefined,
    hasHistory: recent.length > 0,
    loadMore: () => loadMore(() => result.fetchMore(answer.data.length, answer.data.length + PAGE_SIZE - 1)),
  }
}

const pick = ({ data, sortByDirection, filterBy }: PickerTabConfig) => ({ data, sortByDirection, filterBy })
const capped = (total: number, loaded: number) => Math.min(total, loaded + ROWS_AHEAD)

/** The user's filter options and sort order, which apply to all pickers of the entity. */
function useStoredSettings({ entity, fixedDataSet, settings, sortBy }: PickerTabConfig) {
  const entityType = entity ?? 'customer'
  const { value: filters } = useSetting(SettingsCatalogue.filterPickerEntities({ entityType }))
  const defaultValue = settings?.sort?.options[0] ?? ''
  const { value: sort } = useSetting(SettingsCatalogue.sortPickerEntities({ entityType, defaultValue }))
  return fixedDataSet ? { filters: [], sortBy } : { filters, sortBy: sort || sortBy }
}

const none: { id: string }[] = []

function useShownHistory({ entity, fixedDataSet, useSearchHistory: wanted }: PickerTabConfig, isShown: boolean) {
  // Keeps the initial history, so that the list does not change while the user chooses several records.
  const { lastSearchItems: now } = useSearchHistory()
  const [lastSearchItems] = useState(now)
  if (!isShown || !wanted || fixedDataSet || !entity) return none
  const known = searchHistoryEntities.find((one) => one === entity)
  return (known && lastSearchItems[known]?.slice(0, SHOWN_HISTORY)) ?? none
}

/** Loads the records that are offered before all others. The recent ones among them are at the top. */
function useFirstOnes(options: Omit<RequestOptions, 'history'>, history: RequestOptions['history']) {
  const { prefilter = [], offeredFirst, fixedDataSet } = options.tab
  const tab = { ...options.tab, prefilter: [...prefilter, ...(offeredFirst ?? [])] }
  const request = useRequest({ ...options, tab, history: none })
  const { data, pending } = useDataProvider({ ...request, skip: !offeredFirst || !!fixedDataSet }, PAGE_SIZE)
  return { data: inHistoryOrder(data, history), pending }
}

interface RequestOptions {
  tab: PickerTabConfig
  query: string
  onlyFavorites: boolean
  vars?: AnyRequest['vars']
  filters: Parameters<typeof settingsFiltersToQuery>[0]
  sortBy?: string
  history: { id: string }[]
}

function useRequest({ tab, query, onlyFavorites, vars, filters, sortBy, history }: RequestOptions): AnyRequest {
  const { transformDataRequest } = useFavoritesRegister()
  const { prefilter = [], prepareRequest } = tab
  const settingsFilter = settingsFiltersToQuery(filters)
  const request =
    prepareRequest?.({ search: query }) ??
    buildPickerRequest({
      ...tab,
      entity: tab.entity ?? 'customer',
      prefilter,
      query,
      settingsFilter,
      sortBy,
      searchHistory: history,
      vars,
    })
  if (!onlyFavorites) return request
  return transformDataRequest({ ...request, filter: [...prefilter, ...(settingsFilter ? [settingsFilter] : [])] })
}

/**
 * Completes an answer. If it is only a part, requests the records whose whole name or number was typed: "100" is part of
 * hundreds of numbers. If it is empty, requests those with each word at the beginning of a word: "Anna Jansen", but not
 * "Johanna Jansen".
 */
function useSecondSearch({
  tab,
  query,
  request,
  loaded,
}: Pick<RequestOptions, 'tab' | 'query'> & { request: AnyRequest; loaded: DataProviderResult<Item> }) {
  const hasNothing = !!query && !loaded.pending && !loaded.failed && !loaded.total
  const isPartial = !!query && !loaded.pending && loaded.total > loaded.data.length
  const { filter } = hasNothing ? byWords(request, tab, query) : exactly(request, tab, query)
  const isKnown = !hasNothing && (!isPartial || loaded.data.some((item) => isExactly(item, tab, query)))
  const isSkipped = isKnown || isEqual(filter, request.filter)
  const found = useDataProvider({ ...request, filter, skip: isSkipped }, hasNothing ? PAGE_SIZE : MOST_EXACT)
  if (!hasNothing || isSkipped) return { ...found, isByWords: false }
  const data = found.data.filter((item) => matchesWords(textsOf(item, tab).join(' '), query))
  return { ...found, data, total: data.length, isByWords: true }
}

const exactly = (request: AnyRequest, { filterBy }: PickerTabConfig, query: string) =>
  withSearch(request, filterBy, query, searchFilter(query, filterBy, { isExact: true }))

const wordsOf = (text: string) => text.split(/[\s,]+/).filter(Boolean)

const byWords = (request: AnyRequest, { filterBy }: PickerTabConfig, query: string) =>
  withSearch(
    request,
    filterBy,
    query,
    wordsOf(query).flatMap((word) => searchFilter(word, filterBy)),
  )

/** The request with other conditions in place of the one for the typed text. */
function withSearch(request: AnyRequest, filterBy: PickerTabConfig['filterBy'], query: string, search: DataFilter) {
  const [contains] = searchFilter(query, filterBy)
  return { ...request, filter: request.filter?.flatMap((one) => (isEqual(one, contains) ? search : [one])) }
}

/** Returns a function that finds the item which Enter would choose, without showing a list. */
export function useFindFirst(tab: PickerTabConfig) {
  const read = useReadRecords()
  const { filters, sortBy } = useStoredSettings(tab)
  return async (search: string): Promise<Item | undefined> => {
    const query = search.trim()
    const request = buildPickerRequest({
      ...tab,
      entity: tab.entity ?? 'customer',
      query,
      settingsFilter: settingsFiltersToQuery(filters),
      sortBy,
      searchHistory: none,
    })
    const [items, exact] = await Promise.all([
      read({ ...request, background: true }, PAGE_SIZE),
      read({ ...exactly(request, tab, query), background: true }, MOST_EXACT),
    ])
    return withMeantFirst(items, exact, tab, query)[0]
  }
}

const lowerCase = (value: unknown) => String(value ?? '').toLowerCase()

const textsOf = (item: Item, { filterBy }: Pick<PickerTabConfig, 'filterBy'>) =>
  [filterBy].flat().map((field) => lowerCase(item?.[field]))

const isExactly = (item: Item, tab: PickerTabConfig, query: string) => textsOf(item, tab).includes(query.toLowerCase())

/**
 * Offers what the search means first, because Enter takes the first item: "CH" is also part of "Deutschland". In a whole
 * list, items or words that begin with the search follow: "30 Tage" means "30 Tage netto", not "14 Tage 2 %, 30 Tage netto".
 */
function withMeantFirst(
  items: readonly Item[],
  found: readonly Item[],
  tab: PickerTabConfig,
  query: string,
  firstOnes: readonly Item[] = [],
): Item[] {
  if (!query) return [...items]
  const { isMeant = (item) => isExactly(item, tab, query) } = tab
  const text = query.toLowerCase()
  const isWhole = items.length < PAGE_SIZE
  const rank = (item: Item) => {
    if (!item || tab.isOfferedLast?.(item)) return 4
    if (isMeant(item, query)) return 0
    if (firstOnes.includes(item)) return 1
    if (!isWhole) return 4
    const texts = textsOf(item, tab)
    return texts.some((one) => one.startsWith(text)) ? 2 : matchesWords(texts.join(' '), text) ? 3 : 4
  }
  const all = [...excludeItems(found, items).filter((item) => rank(item) === 0), ...items]
  return all
    .map((item) => ({ item, rank: rank(item) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item)
}

/** While a new search is loading, the previous rows stay, but not those of another tab. */
function useIsAnsweredFor(tabIndex: number, pending: boolean) {
  const [answered, setAnswered] = useState<number>()
  if (!pending && answered !== tabIndex) setAnswered(tabIndex)
  return !pending || answered === tabIndex
}

function useOneLoadAtATime() {
  const isLoading = useRef(false)
  return (load: () => Promise<void>) => {
    if (isLoading.current) return
    isLoading.current = true
    const done = () => {
      isLoading.current = false
    }
    load().then(done, done)
  }
}

/** Moves recently used records to the top, the latest first. */
function inHistoryOrder(items: Item[], history: { id: string }[]) {
  if (!history.length) return items
  const isLast = ({ id }: { id: string }, item: Item) => getPickerItemKey(item) === id
  const last = history.flatMap((entry) => items.find((item) => isLast(entry, item)) ?? [])
  return [...last, ...items.filter((item) => !last.includes(item as AnyRecord))]
}

function withLastOnes(items: Item[], isOfferedLast: PickerTabConfig['isOfferedLast']) {
  const last = isOfferedLast ? items.filter((item) => item && isOfferedLast(item)) : []
  return last.length ? [...items.filter((item) => !last.includes(item)), ...last] : items
}

function fixedItems(
  { filterBy, sortBy, sortByDirection, sortFixedData }: PickerTabConfig,
  set: FixedDataSet,
  search: string,
) {
  const text = search.toLowerCase()
  const found = set.data.filter((item) => !text || textsOf(item, { filterBy }).some((one) => one.includes(text)))
  const items = found.length
    ? found
    : set.data.filter((item) => matchesWords(textsOf(item, { filterBy }).join(' '), text))
  if (!sortFixedData || !sortBy) return items
  const sorted = sortedByName(items, (item) => String(item?.[sortBy] ?? ''))
  return sortByDirection === 'DESCENDING' ? sorted.reverse() : sorted
}
