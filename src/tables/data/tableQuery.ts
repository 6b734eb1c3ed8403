import { useMemo } from 'react'
import type { DataFilter, FilterCondition } from '../../data/request.ts'
import type { EntityType } from '../../model/index.ts'
import type { FilterType } from '../filters/filterTypes.ts'
import { filterConditions } from '../filters/kinds.ts'
import type { ColumnFilterEntry, ColumnSort } from '../grid/types.ts'

/** A list's own translation of a kind of filter, in place of the standard one. */
export type CustomFilterMapping = Partial<
  // biome-ignore lint/suspicious/noExplicitAny: each kind has a value of its own
  Record<FilterType, (columnId: string, value: any) => [path: string, condition: FilterCondition][]>
>

/** What the filters of a table ask the server for. */
export const toDataFilter = (
  filters: ColumnFilterEntry[],
  entity?: EntityType,
  customMapping: CustomFilterMapping = {},
): DataFilter =>
  filters.flatMap(({ id, value }) => {
    const own = customMapping[value.filterType]
    return own
      ? own(id, value.value).map(([path, condition]) => ({ [path]: condition }))
      : filterConditions(id, value, entity)
  })

/** The filter and sort of a request, from what the person set in the grid. */
export function useTableQueryFilter(
  filters: ColumnFilterEntry[] | undefined,
  sortBy: ColumnSort[] | undefined,
  customMapping?: CustomFilterMapping,
  entity?: EntityType,
): { filter?: DataFilter; sort?: ColumnSort } {
  return useMemo(
    () => ({
      filter: filters?.length ? toDataFilter(filters, entity, customMapping) : undefined,
      sort: sortBy?.[0],
    }),
    [filters, sortBy, customMapping, entity],
  )
}
