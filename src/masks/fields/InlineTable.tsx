import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { BasicTableProps } from '../../tables/grid/BasicTable.tsx'
import { MaskOverlayTable } from '../frame/MaskOverlayTable.tsx'
import css from './InlineTable.module.css'

interface Props extends BasicTableProps {
  /** A bar with actions above the rows. */
  actions?: ReactNode
}

/** From this number on, only the visible rows are rendered, and the table scrolls by itself. */
const MANY_ROWS = 100

/** A table inside a form, whose records are all loaded. */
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
