import { memo } from 'react'
import { formatNumber } from '../../i18n/numbers.ts'
import { t, useT } from '../../i18n/texts.ts'
import { Checkbox } from '../../ui/fields/Checkbox.tsx'
import type { GridColumn } from '../columns.ts'
import css from './grid.module.css'
import { DraggableHeaderCell, HeaderCell, type HeaderOptions } from './HeaderCell.tsx'
import { RELATION_COLUMN, SELECTION_COLUMN } from './ownColumns.ts'
import { stickyProps } from './sticky.ts'
import type { TableInstance } from './types.ts'

interface Props extends HeaderOptions {
  table: TableInstance
  columns: GridColumn[]
  /** How many rows are selected, while the check boxes show. */
  selected?: TableInstance['selectedPart']
  reordableColumns?: boolean
  className?: string
}

/** Memoised: changes of the columns redraw it, new rows do not. */
export const TableHeader = memo(function TableHeader({
  table,
  columns,
  selected,
  reordableColumns = false,
  className = '',
  ...options
}: Props) {
  return (
    <div role="rowgroup" className={`${css.header} ${className}`}>
      <div role="row" className={css.headerRow}>
        {columns.map((column, index) => {
          const sticky = stickyProps(columns, index)
          if (column.id === SELECTION_COLUMN.id)
            return <SelectAllCell key={column.id} table={table} selected={selected} sticky={sticky} />
          // An empty cell at the right edge would cover the title below it.
          if (column.sticky === 'right' && !column.title) return null
          if (column === RELATION_COLUMN)
            return <div key={column.id} role="cell" className={css.headerCell} data-lead {...sticky} />
          const Cell = reordableColumns && !column.fixed && !column.sticky ? DraggableHeaderCell : HeaderCell
          return <Cell key={column.id} table={table} column={column} sticky={sticky} {...options} />
        })}
      </div>
    </div>
  )
})

interface SelectAllProps {
  table: TableInstance
  selected: Props['selected']
  sticky: ReturnType<typeof stickyProps>
}

function SelectAllCell({ table, selected, sticky }: SelectAllProps) {
  const t = useT()
  const label = [t('COMMON.SELECT_ALL'), selected === 'loaded' && chosenPart(table)].filter(Boolean).join(': ')
  return (
    <div role="cell" className={`${css.headerCell} ${css.boxCell}`} data-lead {...sticky}>
      {selected && (
        <Checkbox
          aria-label={label}
          title={label}
          checked={selected === 'all'}
          indeterminate={selected === 'some' || selected === 'loaded'}
          onChange={table.toggleAllRowsSelected}
        />
      )}
    </div>
  )
}

/** The number of selected records. Says "100 of 600" if everything that is loaded is selected, but the list has more. */
export function chosenPart({ selectedPart, selectedFlatRows, total }: TableInstance) {
  const [part, all] = [selectedFlatRows.length, total].map((count) => formatNumber(count, { minimum: 0 }) ?? '')
  return selectedPart === 'loaded' ? t('COMMON.CHOSEN_PART', { part, total: all }) : part!
}
