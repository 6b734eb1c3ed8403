import { createElement } from 'react'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { ChevronDownIcon } from '../../ui/icons.tsx'
import { enumerationOf } from '../filters/filterTypes.ts'
import type { CellName } from '../schema.ts'
import { cellOf } from './cells.tsx'
import css from './grid.module.css'
import { readCell } from './rows.ts'
import { alignmentOf } from './table.ts'
import type { GridColumn, GridRow } from './types.ts'

interface Props {
  row: GridRow
  column: GridColumn | undefined
  /** The columns on display. */
  columns: GridColumn[]
  isExpanded: boolean
  onToggle: () => void
}

/** The head of a group: its column, its value, how many records it holds. */
export function GroupRow({ row, column, columns, isExpanded, onToggle }: Props) {
  const hasCells = columns.some(({ inGroups }) => inGroups)
  const room = columns.reduce((sum, { sticky, width }) => (sticky === 'left' ? sum + width : sum), 0)
  return (
    <div role="row" className={css.group}>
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
                <Cell value={readCell(column, row.original)} row={row} column={column} />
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

/** Cells that say the same of a group's value as of a record's. */
const telling: (CellName | undefined)[] = ['Date', 'Translated', 'Enumeration', 'ArticleKind', 'Time', 'RequiredTime']

function GroupValue({ row, column }: { row: GridRow; column: GridColumn }) {
  const t = useT()
  const { groupByLabel: value } = row.original.meta
  const enumeration = column.filterType && enumerationOf[column.filterType]
  if (value == null || value === '') return t('COMMON.BLANK')
  const cell = telling.includes(column.cellType as CellName) && cellOf(column)
  if (cell) return createElement(cell, { value, row, column })
  return enumeration ? enumerationText(enumeration, value) : value
}
