import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { BasicTableProps } from '../../tables/grid/BasicTable.tsx'
import { MaskOverlayTable } from '../frame/MaskOverlayTable.tsx'
import css from './InlineTable.module.css'

interface Props extends BasicTableProps {
  /** What can be done with the rows, in a bar above them. */
  actions?: ReactNode
}

/** From here on only the rows in sight are drawn, and the table scrolls by itself. */
const MANY_ROWS = 100

/** A table of a form on a card of its own: all its records are there already. */
export function InlineTable({ actions, ...table }: Props) {
  const isLong = (table.data?.length ?? 0) > MANY_ROWS
  return (
    <div className={css.card} data-long={isLong ? '' : undefined}>
      {actions && <div className={css.bar}>{actions}</div>}
      <div className={css.rows}>
        <MaskOverlayTable
          mode="client"
          allItemsCount="rowsLength"
          rowHeightRem={2.25}
          resizableColumns
          noRowsRenderer={<NoEntries />}
          pending={false}
          isVirtual={isLong}
          fitContentHeight={!isLong}
          {...table}
        />
      </div>
    </div>
  )
}

export const NoEntries = () => <p className={css.nothing}>{useT()('LISTS_PAGES.NO_RESULTS.DEFAULT')}</p>
