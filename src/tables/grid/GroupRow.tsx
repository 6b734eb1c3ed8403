import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import type { GridColumn } from '../columns.ts'
import { cellOf, drawCell } from './cells.tsx'
import css from './grid.module.css'
import { readCell } from './rows.ts'
import { alignmentOf } from './table.ts'
import type { GridRow } from './types.ts'

interface Props {
  row: GridRow
  column: GridColumn | undefined
  /** The visible columns. */
  columns: GridColumn[]
  isExpanded: boolean
  /** The keyboard acts on this group. */
  isCurrent: boolean
  onToggle: () => void
}

/** The header of a group: its column, its value and its number of records. */
export function GroupRow({ row, column, columns, isExpanded, isCurrent, onToggle }: Props) {
  const hasCells = columns.some(({ inGroups }) => inGroups)
  const room = columns.reduce((sum, { sticky, width }) => (sticky === 'left' ? sum + width : sum), 0)
  return (
    <div role="row" className={css.group} data-current={isCurrent || undefined}>
      {hasCells && (
        <div className={css.groupCells} role="presentation">
          {columns.map((column, index) => {
            const Cell = column.inGroups && cellOf(column)
            if (!Cell) return null
            return (
              <div
                key={column.id}
                role="gridcell"
                className={css.cell}
                style={{ gridColumn: index + 1 }}
                data-align={alignmentOf(column)}
              >
                {drawCell(Cell, { value: readCell(column, row.original), row, column })}
              </div>
            )
          })}
        </div>
      )}
      <button
        type="button"
        className={css.groupTitle}
        style={{ marginLeft: row.depth * 40, ...(hasCells && { width: room - row.depth * 40 }) }}
        aria-expanded={isExpanded}
        onClick={onToggle}
      >
        <ChevronDownIcon size={16} />
        <span className={css.title}>
          {column?.title}: {column && <GroupValue row={row} column={column} />}
        </span>
        <span className={css.count}>({formatNumber(row.original.meta.groupByTotalCount, { maximum: 0 })})</span>
      </button>
    </div>
  )
}

/**
 * Draws the value with the column's cell, as in a record. Cells with icons or buttons check `isGrouped` and return text
 * instead.
 */
function GroupValue({ row, column }: { row: GridRow; column: GridColumn }) {
  const t = useT()
  const { groupByLabel: value } = row.original.meta
  if (value == null || value === '') return t('COMMON.BLANK')
  const Cell = cellOf(column)
  return Cell ? drawCell(Cell, { value, row, column }) : value
}
