import { hasSum } from '../useFooterSums.ts'
import { Amount } from './Amount.tsx'
import css from './grid.module.css'
import { readCell } from './rows.ts'
import { stickyProps } from './sticky.ts'
import { alignmentOf } from './table.ts'
import type { GridColumn, TableRecord } from './types.ts'

interface Props {
  columns: GridColumn[]
  /** Holds the sums at the places of their columns' values. */
  sums: TableRecord | null
  className?: string
}

/** Sums under their columns. */
export const TableFooter = ({ columns, sums, className = '' }: Props) => (
  <div role="rowgroup" className={`${css.footer} ${className}`}>
    <div role="row" className={css.footerRow}>
      {columns.map((column, index) => (
        <div
          key={column.id}
          role="gridcell"
          className={css.cell}
          data-align={alignmentOf(column)}
          {...stickyProps(columns, index)}
        >
          {hasSum(column) && sums && (
            <Amount value={readCell(column, sums) as number | null} cellParams={column.cellParams} />
          )}
        </div>
      ))}
    </div>
  </div>
)
