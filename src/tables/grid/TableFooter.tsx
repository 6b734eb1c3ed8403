import { hasSum } from '../useFooterSums.ts'
import { Amount } from './Amount.tsx'
import css from './grid.module.css'
import { readCell } from './rows.ts'
import { stickyProps } from './sticky.ts'
import { alignmentOf } from './table.ts'
import type { GridColumn, TableRecord } from './types.ts'

interface Props {
  columns: GridColumn[]
  /** Contains each sum at the path of its column's value. */
  sums: TableRecord | null
  className?: string
}

/** The sums below their columns. */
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
          {sums && <Sum column={column} value={readCell(column, sums)} />}
        </div>
      ))}
    </div>
  </div>
)

function Sum({ column, value }: { column: GridColumn; value: unknown }) {
  const { FooterCell, cellParams } = column
  if (FooterCell) return <FooterCell value={value} />
  return hasSum(column) && <Amount value={value as number | null} cellParams={cellParams} />
}
