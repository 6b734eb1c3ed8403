/*
 * Draws the footer row of a grid: one cell per column, in the order of the columns, filled from
 * `cells` by column id, so a column without an entry gets an empty cell. Flags for the styles go
 * out as data attributes. Each flag falls back to `undefined`, because React would write `false`
 * into a data attribute as text, and a selector for the bare attribute would still match.
 */
import type { ReactNode } from 'react'
import type { GridColumn } from '../../tables/columns.ts'
import gridCss from '../../tables/grid/grid.module.css'
import { RELATION_COLUMN, SELECTION_COLUMN } from '../../tables/grid/ownColumns.ts'
import { stickyProps } from '../../tables/grid/sticky.ts'
import { alignmentOf } from '../../tables/grid/table.ts'
import css from './EditableGrid.module.css'

interface Props {
  columns: GridColumn[]
  cells: Partial<Record<string, ReactNode>>
  isBusy: boolean
}

export function GridFooter({ columns, cells, isBusy }: Props) {
  // Columns that are aligned right and have content. An empty text does not count. If exactly one
  // is left, its cell is marked as the only sum; with two or more, none is.
  const sums = columns.filter((column) => cells[column.id] && alignmentOf(column) === 'right')
  return (
    <div role="rowgroup" className={`${gridCss.footer} ${css.footer}`}>
      <div role="row" className={gridCss.footerRow}>
        {columns.map((column, index) => (
          <div
            key={column.id}
            role="gridcell"
            className={css.footerCell}
            data-only-sum={(sums.length === 1 && sums[0] === column) || undefined}
            data-lead={column === SELECTION_COLUMN || column === RELATION_COLUMN || undefined}
            data-align={alignmentOf(column)}
            data-busy={(isBusy && column.calculated) || undefined}
            {...stickyProps(columns, index)}
          >
            {cells[column.id]}
          </div>
        ))}
      </div>
    </div>
  )
}
