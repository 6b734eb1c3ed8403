import { type DataFilter, type DataFilterItem, translateFilters } from '../data/request.ts'
import { type Column, filterOf, filterPathOf } from './columns.ts'
import type { ListDefinition } from './defineList.ts'
import { filterConditions } from './filters/filterKinds.ts'
import type { SentFilter } from './filters/filterTypes.ts'
import type { ColumnFilterEntry } from './grid/types.ts'

/** The server filter of a list. Rows, groups, sums, counts and the choices of filters all use it. */
export function listFilter(
  { entity, prefilter = [] }: Pick<ListDefinition, 'entity' | 'prefilter'>,
  columns: readonly Column[],
  filters: readonly ColumnFilterEntry[],
  search = '',
  given: DataFilter = [],
): SentFilter {
  const chosen: DataFilterItem[] = []
  for (const { id, value } of filters)
    try {
      const conditions = filterConditions(
        filterPathOf(columns.find((column) => column.id === id) ?? { id }),
        value,
        entity,
      )
      translateFilters(conditions, entity)
      chosen.push(...conditions)
    } catch (error) {
      console.error(`The filter on "${id}" cannot be sent.`, error)
      return { refused: id }
    }
  return { filter: [...chosen, ...prefilter, ...given, ...quickSearch(columns, search)] }
}

/**
 * Searches the text in all searchable columns. Columns of numbers are searched for the number at the start of the text.
 */
function quickSearch(columns: readonly Column[], text: string): DataFilter {
  const wanted = text.trim()
  if (!wanted) return []
  const conditions = columns.flatMap((column): DataFilterItem[] => {
    const { id, accessor = id, quickSearch } = column
    if (!quickSearch || typeof accessor !== 'string') return []
    const value = filterOf(column) === 'Number' ? Number.parseInt(wanted, 10) : wanted
    return value ? [{ [accessor]: { $eq: `%${value}%` } }] : []
  })
  return conditions.length > 0 ? [{ $or: conditions }] : []
}
