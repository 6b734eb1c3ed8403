import { Chip } from '../../ui/Chip.tsx'
import { getFilterChipLabel, isFilterValueEmpty } from '../filters/kinds.ts'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridColumn } from '../grid/types.ts'

/** The filters in force, and the empty ones that a list always offers; undefined where nothing can be filtered. */
export function useFilterChips() {
  const columns = Object.values(useTableStateBag()?.columnsById ?? {}).filter((column) => column.canFilter)
  return columns.length ? chipColumns(columns) : undefined
}

/** Filters in force come first, among them those that cannot be changed; then by the list's own order. */
export function chipColumns(columns: GridColumn[]) {
  const rank = (column: GridColumn) =>
    (isFilterValueEmpty(column) ? 4 : 0) + (column.filterValue?.readOnly ? 0 : 2) + (column.isPrimaryFilter ? 0 : 1)
  return columns
    .filter((column) => column.isPrimaryFilter || !isFilterValueEmpty(column))
    .sort((a, b) => rank(a) - rank(b))
}

export function FilterChips({ chips }: { chips: GridColumn[] }) {
  return chips.map((column) => {
    const isEmpty = isFilterValueEmpty(column)
    return (
      <Chip
        key={column.id}
        label={isEmpty ? String(column.Header) : getFilterChipLabel(column)}
        maxWidth={18}
        handleDelete={isEmpty ? undefined : () => column.setFilter(null)}
      />
    )
  })
}
