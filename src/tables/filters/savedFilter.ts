import type { ColumnFilterEntry, GridColumn, TableInstance } from '../grid/types.ts'
import { decodeListSettings, encodeListSettings, type ListSettings } from '../listSettings.ts'
import { SELECTION_COLUMN_ID } from '../schema.ts'
import { restoreSavedValue } from './kinds.ts'

/** What a saved filter brings back, as JSON; other programs read it too. */
interface SavedContent {
  /** List settings as in an address, but with the whole values. */
  filter: string
  visibleColumns: string[]
  groupBy: string[]
}

export function describeTable({ state, visibleColumns }: TableInstance): string {
  const settings: ListSettings = {
    filter: state.filters.map(({ id, value }) => ({ id, value: value.value })),
    sort: state.sortBy,
  }
  const content: SavedContent = {
    filter: encodeListSettings(settings),
    visibleColumns: visibleColumns.map(({ id }) => id).filter((id) => id !== SELECTION_COLUMN_ID),
    groupBy: state.groupBy,
  }
  return JSON.stringify(content)
}

/** What was saved, as far as it can be read: other programs write such records too. */
export function readSavedFilter(text: string | null): { settings: ListSettings } & Partial<SavedContent> {
  try {
    const { filter, visibleColumns, groupBy } = JSON.parse(text ?? '') as Record<string, unknown>
    const list = (value: unknown) => (Array.isArray(value) ? value.map(String) : undefined)
    return {
      settings: decodeListSettings(String(filter)) ?? {},
      visibleColumns: list(visibleColumns),
      groupBy: list(groupBy),
    }
  } catch {
    return { settings: {} }
  }
}

/** The filters in it for which the list has a column. */
export const savedFilters = ({ filter = [] }: ListSettings, columns: GridColumn[]): ColumnFilterEntry[] =>
  filter.flatMap(({ id, value: saved }) => {
    const filterType = columns.find((column) => column.id === id)?.filterType
    const value = filterType && restoreSavedValue(saved, filterType)
    return value === undefined ? [] : [{ id, value: { value, filterType: filterType! } }]
  })

/** Puts a list back into the state that was saved. Cards keep their lines: what was saved are the columns of a table. */
export function applySavedFilter(table: TableInstance, text: string | null, isTable: boolean) {
  const { settings, visibleColumns, groupBy = [] } = readSavedFilter(text)
  const { columns } = table
  const isKnown = (id: string) => columns.some((column) => column.id === id)
  table.setSortBy((settings.sort ?? []).filter(({ id }) => isKnown(id)))
  table.setAllFilters(savedFilters(settings, columns))
  table.setGroupBy(groupBy.filter(isKnown))
  if (visibleColumns && isTable)
    for (const { id, disableColumnVisibility } of columns)
      if (id !== SELECTION_COLUMN_ID && !disableColumnVisibility)
        table.toggleHideColumn(id, !visibleColumns.includes(id))
}
