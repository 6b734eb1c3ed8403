import { type ReactNode, useMemo } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import type { ListCard } from '../../tables/columns.ts'
import type { BasicTableProps } from '../../tables/grid/BasicTable.tsx'
import { cardColumns } from '../../tables/listColumns.ts'
import { MaskOverlayTable } from '../frame/MaskOverlayTable.tsx'
import css from './InlineTable.module.css'

interface Props extends Omit<BasicTableProps, 'cardsView' | 'cardConfig'> {
  /** A bar with actions above the rows. */
  actions?: ReactNode
  /** The places on the cards that phones show in place of the columns. */
  card?: ListCard
}

/** With more rows, the table has a fixed height and its own scroll bar, and only renders the visible rows. */
const MANY_ROWS = 100

/** A table inside a form, whose records are all loaded. */
export function InlineTable({ actions, card, ...table }: Props) {
  const isLong = (table.data?.length ?? 0) > MANY_ROWS
  const isDesk = useIsScreenFrom('md')
  const { columns } = table
  const cards = useMemo(
    () =>
      card && columns && !isDesk
        ? { cardsView: true, cardConfig: card, columns: cardColumns(card, columns), onArrange: undefined }
        : undefined,
    [card, columns, isDesk],
  )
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
          {...cards}
        />
      </div>
    </div>
  )
}

export const NoEntries = () => <p className={css.nothing}>{useT()('LISTS_PAGES.NO_RESULTS.DEFAULT')}</p>
