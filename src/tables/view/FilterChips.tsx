import { Chip } from '../../ui/look/Chip.tsx'
import type { GridColumn } from '../columns.ts'
import { ColumnFilter } from '../filters/ColumnFilter.tsx'
import { isFilterable } from '../filters/FilterEditor.tsx'
import { getFilterChipLabel, isFilterValueEmpty } from '../filters/filterKinds.ts'
import { useFilterSetter } from '../filters/useFilterSetter.ts'
import { useTableValue } from '../grid/useTable.tsx'
import css from './toolbar.module.css'

/**
 * The columns with a filter chip: active filters and the empty primary ones. Undefined if the list cannot be filtered.
 */
export function useFilterChips() {
  const columns = useTableValue((table) => table.columns).filter(isFilterable)
  return columns.length ? chipColumns(columns) : undefined
}

const isPrimary = ({ filter }: GridColumn) => typeof filter === 'object' && !!filter.primary

/**
 * Active filters come first, then the empty ones. Within both, fixed filters precede primary ones, and these the
 * others.
 */
function chipColumns(columns: GridColumn[]) {
  const rank = (column: GridColumn) =>
    (isFilterValueEmpty(column) ? 4 : 0) + (column.filterValue?.readOnly ? 0 : 2) + (isPrimary(column) ? 0 : 1)
  return columns.filter((column) => isPrimary(column) || !isFilterValueEmpty(column)).sort((a, b) => rank(a) - rank(b))
}

export const FilterChips = ({ chips }: { chips: GridColumn[] }) =>
  chips.map((column) => <FilterChip key={column.id} column={column} />)

/** Opens the filter's editor and removes the filter. */
function FilterChip({ column }: { column: GridColumn }) {
  const setValue = useFilterSetter(column)
  const isEmpty = isFilterValueEmpty(column)
  const isFixed = !!column.filterValue?.readOnly
  return (
    <ColumnFilter column={column}>
      {(open) => (
        <Chip
          label={isEmpty ? column.title : getFilterChipLabel(column)}
          maxWidth={18}
          color={isFixed ? 'primary' : undefined}
          className={isEmpty ? css.emptyFilter : undefined}
          onClick={open}
          handleDelete={isEmpty || isFixed ? undefined : () => setValue(null)}
        />
      )}
    </ColumnFilter>
  )
}
