import { useT } from '../../i18n/texts.ts'
import { Checkbox } from '../../ui/Checkbox.tsx'
import { SELECTION_COLUMN_ID } from '../schema.ts'
import css from './grid.module.css'
import { DraggableHeaderCell, HeaderCell, type HeaderOptions } from './HeaderCell.tsx'
import { stickyProps } from './sticky.ts'
import type { GridColumn, TableInstance } from './types.ts'

interface Props extends HeaderOptions {
  instance: TableInstance
  columns: GridColumn[]
  reordableColumns?: boolean
  className?: string
}

export function TableHeader({ instance, columns, reordableColumns = false, className = '', ...options }: Props) {
  return (
    <div role="rowgroup" className={`${css.header} ${className}`}>
      <div role="row" className={css.headerRow}>
        {columns.map((column, index) => {
          const sticky = stickyProps(columns, index)
          if (column.id === SELECTION_COLUMN_ID)
            return <SelectAllCell key={column.id} instance={instance} sticky={sticky} />
          const Cell = reordableColumns && !column.disableOrder && !column.sticky ? DraggableHeaderCell : HeaderCell
          return <Cell key={column.id} instance={instance} column={column} sticky={sticky} {...options} />
        })}
      </div>
    </div>
  )
}

function SelectAllCell({ instance, sticky }: { instance: TableInstance; sticky: ReturnType<typeof stickyProps> }) {
  const t = useT()
  const isComplete = instance.isAllRowsSelected
  return (
    <div role="columnheader" className={`${css.headerCell} ${css.boxCell}`} {...sticky}>
      <Checkbox
        aria-label={t('COMMON.SELECT_ALL')}
        checked={isComplete}
        indeterminate={!isComplete && Object.keys(instance.state.selectedRowIds).length > 0}
        onChange={() => instance.toggleAllRowsSelected(!isComplete)}
      />
    </div>
  )
}
