import type { ReactNode } from 'react'
import type { SortOrderStyle } from '../data/enums.ts'
import type { AnyRecord, AnyRequest, AnyShape, DataFilter, DataFilterItem, FilterCondition } from '../data/request.ts'
import type { DataProviderResult } from '../data/useDataProvider.ts'
import type { EntityType } from '../model/index.ts'

/** Items that are offered without a request. Results of `useDataProvider` also fit. */
export type FixedDataSet = Pick<DataProviderResult<AnyRecord | null>, 'data'> &
  Partial<DataProviderResult<AnyRecord | null>>

/** The options behind the picker's settings button. */
export interface PickerSettings {
  filter?: { options: readonly PickerFilterOption[] }
  /** Field names; the first is the default. */
  sort?: { options: readonly string[] }
}
interface PickerFilterOption {
  key: string
  /** The filter that applies while the option is switched off. */
  query: { $eq: number | boolean }
}

/** The table column whose values are offered, with the number of their rows. */
export interface PickerFilterConfig {
  parentEntityType: EntityType
  /** A path that ends with "id", such as "customer.id". */
  field: string
  filter?: DataFilter | null
  /** The type of the records, which the server omits in grouped results. */
  __typename?: string
}

/** The source and appearance of the items in a picker or on one of its tabs. */
export interface PickerTabConfig {
  label?: string
  /** Undefined if the items do not come from a list of records. */
  entity?: EntityType | null
  data?: AnyShape
  prefilter?: DataFilter
  /** The searched fields. */
  filterBy: string | readonly string[]
  sortBy?: string
  sortByDirection?: SortOrderStyle
  renderItemContent: (item: AnyRecord, items: readonly (AnyRecord | null)[]) => ReactNode
  fixedDataSet?: FixedDataSet
  /** Also sorts `fixedDataSet`. */
  sortFixedData?: boolean
  placeholder?: string
  /** Replaces the standard request. */
  prepareRequest?: (typed: { search: string }) => AnyRequest
  transformResponse?: (loaded: DataProviderResult<AnyRecord | null>) => DataProviderResult<AnyRecord | null>
  /**
   * Whether a search means this item, so that it is offered first. By default it does if it is the item's whole name or
   * number.
   */
  isMeant?: (item: AnyRecord, search: string) => boolean
  /** Selects the records that are offered before all others, unless another one has exactly the typed name or number. */
  offeredFirst?: DataFilter
  /** Whether an item is offered after all others, and only chosen by Enter if the user has moved to it. */
  isOfferedLast?: (item: AnyRecord) => boolean
  /** Offers recent choices until the user types. */
  useSearchHistory?: boolean
  favorites?: boolean
  settings?: PickerSettings
}

/** The id of an item as text, because it can be a number or a text. */
export function getPickerItemKey(item: AnyRecord | null | undefined): string | undefined {
  const id = item?.id ?? item?.data?.id
  return id === undefined || id === null ? undefined : String(id)
}

export const toItemArray = <Item>(value: Item | readonly Item[] | null | undefined): Item[] =>
  value === null || value === undefined ? [] : ([value].flat() as Item[])

export function excludeItems<Item extends AnyRecord | null>(
  items: readonly Item[],
  pinned: readonly (AnyRecord | null)[],
  keyOf = getPickerItemKey as (item: AnyRecord) => string | undefined,
) {
  const keys = new Set(pinned.map((item) => item && keyOf(item)))
  return items.filter((item) => !item || !keys.has(keyOf(item)))
}

interface PickerRequestOptions
  extends Pick<PickerTabConfig, 'prefilter' | 'data' | 'filterBy' | 'sortBy' | 'sortByDirection'> {
  entity: EntityType
  query: string
  settingsFilter: DataFilterItem | null
  searchHistory: readonly { id: string }[]
  vars?: AnyRequest['vars']
}

export function buildPickerRequest({
  entity,
  query,
  prefilter = [],
  data = {},
  filterBy,
  settingsFilter,
  sortBy,
  sortByDirection = 'ASCENDING',
  searchHistory,
  vars,
}: PickerRequestOptions): AnyRequest {
  return {
    untyped: true,
    entity,
    data,
    vars,
    sort: sortBy ? [{ field: sortBy, direction: sortByDirection }] : undefined,
    filter: [
      ...prefilter,
      ...(query ? searchFilter(query, filterBy) : []),
      ...(!query && searchHistory.length ? [{ id: { $in: searchHistory.map(({ id }) => id) } }] : []),
      ...(settingsFilter ? [settingsFilter] : []),
    ],
  }
}

/** Filters records in which any of the fields contains the text, or is exactly the text. */
export function searchFilter(
  query: string,
  filterBy: PickerTabConfig['filterBy'],
  { prefix = '', isExact = false } = {},
): DataFilter {
  const fields = [filterBy].flat()
  const $eq = isExact ? query : `%${query}%`
  return fields.length ? [{ $or: fields.map((field) => ({ [prefix + field]: { $eq } })) }] : []
}

export const settingsFiltersToQuery = (
  filters: readonly { key: string; query: FilterCondition }[] | null | undefined,
  prefix?: string,
): DataFilterItem | null =>
  filters?.length ? { $or: filters.map(({ key, query }) => ({ [prefix ? `${prefix}.${key}` : key]: query })) } : null

/** Whether each word of a search begins a word of the text, as in "geo ri" for "Georg Richter". */
export function matchesWords(text: string, search: string) {
  const words = text.toLowerCase().split(/[\s,]+/)
  return search
    .toLowerCase()
    .split(/[\s,]+/)
    .every((typed) => words.some((word) => word.startsWith(typed)))
}
