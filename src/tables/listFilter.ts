import { translateFilters } from '../data/fieldPaths.ts'
import type { DataFilter, DataFilterItem } from '../data/request.ts'
import type { ListDefinition } from './defineList.ts'
import { filterConditions } from './filters/kinds.ts'
import type { ColumnFilterEntry } from './grid/types.ts'
import { type Column, filterOf, filterPathOf } from './schema.ts'

/** Without a condition that cannot be sent a list would show too much: nothing is asked, and the column is named. */
export type SentFilter = { filter: DataFilter; refused?: undefined } | { filter?: undefined; refused: string }

/** What a list asks the server for, whatever it asks: for rows, groups, sums, counts or the choices of a filter. */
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
      const conditions = filterConditions(filterPathOf(columns.find((column) => column.id === id)!), value, entity)
      translateFilters(conditions, entity)
      chosen.push(...conditions)
    } catch (error) {
      console.error(`The filter on "${id}" cannot be sent.`, error)
      return { refused: id }
    }
  return { filter: [...chosen, ...prefilter, ...given, ...quickSearch(columns, search)] }
}

/** Any searchable column may hold the text. A number is looked for by the figures that the text begins with. */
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
