import { useT } from '../../i18n/texts.ts'
import type { GridColumn, TableRecord } from '../columns.ts'
import { type FooterSums, hasSum } from '../useFooterSums.ts'
import { Amount } from './Amount.tsx'
import css from './grid.module.css'
import { readCell } from './rows.ts'
import { stickyProps } from './sticky.ts'
import { alignmentOf } from './table.ts'

interface Props {
  columns: GridColumn[]
  /** The sums of amounts, or a record for columns with a `FooterCell`. */
  sums: TableRecord | FooterSums | null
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
          {sums && <Sum column={column} sums={sums} />}
        </div>
      ))}
    </div>
  </div>
)

function Sum({ column, sums }: { column: GridColumn; sums: NonNullable<Props['sums']> }) {
  const t = useT()
  const { FooterCell, id } = column
  if (FooterCell) return <FooterCell value={readCell(column, sums)} />
  if (!hasSum(column) || !sums[id]) return null
  const { isPartial, ...sum } = sums[id]
  return (
    <div className={css.sum} title={isPartial ? t('LISTS_PAGES.PARTIAL_SUM.WHY') : undefined}>
      <Amount {...sum} hangsUnit={!!column.cellParams?.hideUnit} />
      {isPartial && <small>{t('LISTS_PAGES.PARTIAL_SUM')}</small>}
    </div>
  )
}
