import { memo } from 'react'
import type { GridColumn, RowDisplayModifiers, TableRecord } from '../columns.ts'
import { cellOf, drawCell } from './cells.tsx'
import css from './grid.module.css'
import { LOCK_COLUMN, SELECTION_COLUMN } from './ownColumns.ts'
import { readCell } from './rows.ts'
import { SelectionBox } from './SelectionBox.tsx'
import { alignmentOf } from './table.ts'
import type { GridRow } from './types.ts'
import type { DrawnColumn } from './useDrawnColumns.ts'

export interface TableRowProps {
  row: GridRow
  /** Stays the same while a column is resized: style variables pass the widths to the rows. */
  columns: DrawnColumn[]
  isSelected: boolean
  /** The keyboard acts on this row. */
  isCurrent: boolean
  prepareRowDisplayModifiers?: (record: TableRecord) => RowDisplayModifiers
  lockHolder?: (record: TableRecord) => number | undefined
  className?: string
  cellClassName?: string
}

export const TableRow = memo(function TableRow(props: TableRowProps) {
  const { row, columns, isSelected, cellClassName = '' } = props
  const record = row.original
  return (
    <div
      role="row"
      className={`${css.row} ${css.closed} ${props.className ?? ''}`}
      aria-selected={isSelected}
      {...rowMarks(props)}
    >
      {columns.map(({ column, className, place }) => {
        if (column.id === SELECTION_COLUMN.id)
          return <SelectionBox key={column.id} isSelected={isSelected} sticky={place} />
        const value = column === LOCK_COLUMN ? props.lockHolder?.(record) : readCell(column, record)
        // An empty cell would cover the text below it at the right edge.
        if (column === LOCK_COLUMN && value === undefined) return null
        const Cell = cellOf(column)
        return (
          <div
            key={column.id}
            role="gridcell"
            className={`${className} ${cellClassName}`}
            {...place}
            data-align={alignmentOf(column)}
            data-clip={mayOverflow(value, column) || undefined}
          >
            {Cell ? drawCell(Cell, { value, row, column }) : textOf(value)}
          </div>
        )
      })}
    </div>
  )
})

/** Passes shades and bold or struck text to the style sheet as attributes. A locked record has the shade of locks. */
export function rowMarks({
  row: { original },
  prepareRowDisplayModifiers,
  lockHolder,
  isCurrent,
}: Pick<TableRowProps, 'row' | 'prepareRowDisplayModifiers' | 'lockHolder' | 'isCurrent'>) {
  const { isBold, isUnread, isStruckThrough, ...shades } = prepareRowDisplayModifiers?.(original) ?? {}
  const shade = Object.entries(shades).findLast(([, isOn]) => isOn)?.[0]
  return {
    'data-current': isCurrent || undefined,
    'data-bold': isBold || undefined,
    'data-unread': isUnread,
    'data-struck': isStruckThrough || undefined,
    'data-shade': lockHolder?.(original) === undefined ? shade?.slice(-1) : '3',
  }
}

const textOf = (value: unknown) => (value == null || typeof value === 'object' ? '' : String(value))

/** Clipping costs paint time in every frame, so it is limited to cells whose text may be too long. */
function mayOverflow(value: unknown, { width, cellType }: GridColumn) {
  if (typeof value === 'boolean' || cellType === 'Date') return width < 80
  return value != null && (typeof value === 'object' || widthOf(String(value)) > width - 14)
}

/** An upper estimate of the text width in pixels. */
const widthOf = (text: string) => (text.length + (text.match(/[A-ZÄÖÜmw@%&]/g)?.length ?? 0) / 2) * 8
