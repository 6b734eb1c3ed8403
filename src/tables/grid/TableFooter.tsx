import { getCellAlignment } from './alignment.ts'
import css from './grid.module.css'
import { stickyProps } from './sticky.ts'
import type { GridColumn } from './types.ts'

/** Sums under their columns. */
export function TableFooter({ columns, className = '' }: { columns: GridColumn[]; className?: string }) {
  return (
    <div role="rowgroup" className={`${css.footer} ${className}`}>
      <div role="row" className={css.footerRow}>
        {columns.map((column, index) => (
          <div
            key={column.id}
            role="gridcell"
            className={css.cell}
            data-align={getCellAlignment(column.alignment, column.dataType)}
            {...stickyProps(columns, index)}
          >
            {column.Footer && <column.Footer column={column} />}
          </div>
        ))}
      </div>
    </div>
  )
}
