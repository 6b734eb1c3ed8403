import { memo } from 'react'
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
  /** How much is selected, while the check boxes show. */
  selected?: 'none' | 'some' | 'all'
  reordableColumns?: boolean
  className?: string
}

/** Drawn again when something about the columns changes, not with every page of rows. */
export const TableHeader = memo(function TableHeader({
  instance,
  columns,
  selected = 'none',
  reordableColumns = false,
  className = '',
  ...options
}: Props) {
  return (
    <div role="rowgroup" className={`${css.header} ${className}`}>
      <div role="row" className={css.headerRow}>
        {columns.map((column, index) => {
          const sticky = stickyProps(columns, index)
          if (column.id === SELECTION_COLUMN_ID)
            return <SelectAllCell key={column.id} instance={instance} selected={selected} sticky={sticky} />
          const Cell = reordableColumns && !column.disableOrder && !column.sticky ? DraggableHeaderCell : HeaderCell
          return <Cell key={column.id} instance={instance} column={column} sticky={sticky} {...options} />
        })}
      </div>
    </div>
  )
})

interface SelectAllProps {
  instance: TableInstance
  selected: NonNullable<Props['selected']>
  sticky: ReturnType<typeof stickyProps>
}

function SelectAllCell({ instance, selected, sticky }: SelectAllProps) {
  const t = useT()
  return (
    <div role="columnheader" className={`${css.headerCell} ${css.boxCell}`} {...sticky}>
      <Checkbox
        aria-label={t('COMMON.SELECT_ALL')}
        checked={selected === 'all'}
        indeterminate={selected === 'some'}
        onChange={() => instance.toggleAllRowsSelected(selected !== 'all')}
      />
    </div>
  )
}
