import { memo } from 'react'
import { valueAt } from '../../lib/paths.ts'
import { type RowDisplayModifiers, SELECTION_COLUMN_ID } from '../schema.ts'
import { getCellAlignment } from './alignment.ts'
import { EditableCell } from './EditableCell.tsx'
import css from './grid.module.css'
import { SelectionBox } from './SelectionBox.tsx'
import { stickyProps } from './sticky.ts'
import type { CellEdit, EditModeConfig, GridColumn, GridRow, TableRecord } from './types.ts'

export interface TableRowProps {
  row: GridRow
  /** The columns on display. While one is being resized the list stays the same: widths reach the rows as style variables. */
  columns: GridColumn[]
  isSelected: boolean
  prepareRowDisplayModifiers?: (record: TableRecord) => RowDisplayModifiers
  className?: string
  cellClassName?: string
  /** Which of the row's cells are being edited. */
  editMode?: EditModeConfig
  onCellEdit?: (edit: CellEdit) => void
}

export const TableRow = memo(function TableRow(props: TableRowProps) {
  const { row, columns, isSelected, prepareRowDisplayModifiers, className = '', cellClassName = '' } = props
  const { editMode, onCellEdit } = props
  const naming = columns[0]?.id === SELECTION_COLUMN_ID ? 1 : 0
  return (
    <div
      role="row"
      className={`${css.row} ${className}`}
      aria-selected={isSelected}
      {...rowMarks(prepareRowDisplayModifiers?.(row.original))}
    >
      {columns.map((column, index) => {
        if (column.id === SELECTION_COLUMN_ID)
          return <SelectionBox key={column.id} isSelected={isSelected} sticky={stickyProps(columns, index)} />
        const value = readCell(column, row.original)
        const { Cell, EditableCell: Editor = EditableCell } = column
        return (
          <div
            key={column.id}
            role="gridcell"
            className={`${css.cell} ${index === naming ? css.name : ''} ${cellClassName}`}
            {...stickyProps(columns, index)}
            data-align={getCellAlignment(column.alignment, column.dataType)}
            data-clip={mayOverflow(value, column) || undefined}
          >
            {editMode?.columns.includes(column.id) ? (
              <Editor
                value={value}
                row={row}
                column={column}
                autoFocus={editMode.autoFocus === column.id}
                onEdit={(next, interaction) =>
                  onCellEdit?.({
                    cell: { row, column, value },
                    value: next,
                    valueChanged: next !== value,
                    interaction,
                  })
                }
              />
            ) : Cell ? (
              <Cell value={value} row={row} column={column} />
            ) : (
              textOf(value)
            )}
          </div>
        )
      })}
    </div>
  )
})

/** Shades and strokes as attributes: the style sheet knows what they look like. */
export const rowMarks = ({ isBold, isStruckThrough, ...shades }: RowDisplayModifiers = {}) => ({
  'data-bold': isBold || undefined,
  'data-faded': isStruckThrough || undefined,
  'data-shade': Object.entries(shades)
    .findLast(([, isOn]) => isOn)?.[0]
    .slice(-1),
})

export const readCell = ({ accessor, id }: GridColumn, record: TableRecord) =>
  typeof accessor === 'function' ? accessor(record) : valueAt(record, accessor ?? id)

const textOf = (value: unknown) => (value == null || typeof value === 'object' ? '' : String(value))

/** Clipping costs paint time in every frame, so only cells pay whose text may be too long; the next cell covers a misjudged one. */
function mayOverflow(value: unknown, { width, dataType }: GridColumn) {
  if (typeof value === 'boolean' || dataType === 'date') return width < 80
  return value != null && (typeof value === 'object' || String(value).length * 8 > width - 14)
}
