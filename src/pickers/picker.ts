import type { ReactNode } from 'react'
import type { SortOrderStyle } from '../data/enums.ts'
import type { AnyRecord, AnyRequest, AnyShape, DataFilter, DataFilterItem, FilterCondition } from '../data/request.ts'
import type { DataProviderResult } from '../data/useDataProvider.ts'
import type { EntityType } from '../model/index.ts'

/** Items that are there already, in place of a request; also any result of `useDataProvider`. */
export type FixedDataSet = Pick<DataProviderResult<AnyRecord | null>, 'data'> &
  Partial<DataProviderResult<AnyRecord | null>>

/** What a picker offers below its settings button. */
export interface PickerSettings {
  filter?: { options: readonly PickerFilterOption[] }
  /** Field names; the first is the standard. */
  sort?: { options: readonly string[] }
}
interface PickerFilterOption {
  key: string
  /** Holds while the option is switched off. */
  query: { $eq: number | boolean }
}

/** The column of a table whose values are offered, with how many rows have each. */
export interface PickerFilterConfig {
  parentEntityType: EntityType
  /** Its path ends in "id": "customer.id". */
  field: string
  filter?: DataFilter | null
  /** The kind of the records, which the server does not say of what it counts. */
  __typename?: string
}

/** Where the items of a picker, or of one of its tabs, come from and how they look. */
export interface PickerTabConfig {
  label?: string
  /** Absent where the items do not come from a list of records. */
  entity?: EntityType | null
  data?: AnyShape
  prefilter?: DataFilter
  /** The fields that are searched. */
  filterBy: string | readonly string[]
  sortBy?: string
  sortByDirection?: SortOrderStyle
  renderItemContent: (item: AnyRecord, items: readonly (AnyRecord | null)[]) => ReactNode
  fixedDataSet?: FixedDataSet
  /** Sorts the fixed items, too. */
  sortFixedData?: boolean
  placeholder?: string
  /** Builds the whole request. */
  prepareRequest?: (typed: { search: string }) => AnyRequest
  transformResponse?: (loaded: DataProviderResult<AnyRecord | null>) => DataProviderResult<AnyRecord | null>
  /** While nothing is typed, offers what was chosen last. */
  useSearchHistory?: boolean
  favorites?: boolean
  settings?: PickerSettings
}

/** Items are told apart by their id, whether it came as a number or a text. */
export function getPickerItemKey(item: AnyRecord | null | undefined): string | undefined {
  const id = item?.id ?? item?.data?.id
  return id === undefined || id === null ? undefined : String(id)
}

export const toItemArray = <Item>(value: Item | readonly Item[] | null | undefined): Item[] =>
  value === null || value === undefined ? [] : ([value].flat() as Item[])

export function excludeItems<Item extends AnyRecord | null>(
  items: readonly Item[],
  pinned: readonly AnyRecord[],
  keyOf = getPickerItemKey as (item: AnyRecord) => string | undefined,
) {
  const keys = new Set(pinned.map(keyOf))
  return items.filter((item) => !item || !keys.has(keyOf(item)))
}

interface PickerRequestOptions
  extends Pick<PickerTabConfig, 'prefilter' | 'data' | 'filterBy' | 'sortBy' | 'sortByDirection'> {
  entity: EntityType
  query: string
  settingsFilter: DataFilterItem | null
  searchHistory: readonly { id: string }[]
  vars?: AnyRequest['vars']
  skip?: boolean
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
  skip,
  vars,
}: PickerRequestOptions): AnyRequest {
  return {
    untyped: true,
    skip,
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

/** Any of the fields contains the text. */
export function searchFilter(query: string, filterBy: PickerTabConfig['filterBy'], prefix = ''): DataFilter {
  const fields = [filterBy].flat()
  return fields.length ? [{ $or: fields.map((field) => ({ [prefix + field]: { $eq: `%${query}%` } })) }] : []
}

export const settingsFiltersToQuery = (
  filters: readonly { key: string; query: FilterCondition }[] | null | undefined,
  prefix?: string,
): DataFilterItem | null =>
  filters?.length ? { $or: filters.map(({ key, query }) => ({ [prefix ? `${prefix}.${key}` : key]: query })) } : null
