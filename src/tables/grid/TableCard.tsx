import { Check } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { remToPx, useIsScreenFrom, useIsUpright } from '../../lib/dom.ts'
import type { GridColumn, ListCard, TableRecord } from '../columns.ts'
import { toNumber } from './Amount.tsx'
import css from './card.module.css'
import { cellOf, drawCell, ShortDateCell } from './cells.tsx'
import grid from './grid.module.css'
import { readCell } from './rows.ts'
import { rowMarks, type TableRowProps } from './TableRow.tsx'
import type { TableInstance } from './types.ts'

interface Props extends Omit<TableRowProps, 'columns' | 'cellClassName'> {
  card: ListCard
  columnsById: TableInstance['columnsById']
  /** The columns that the user has added, one line each. */
  lines: GridColumn[]
  /** Taps select instead of opening. */
  isSelecting: boolean
  onIconClick: (rowId: string) => void
}

/**
 * Shows a record as a card on small screens. The first line says what and how much, the second line with whom and when.
 * If the screen is wider than high, both are on one line.
 */
export const TableCard = memo(function TableCard(props: Props) {
  const { row, card, columnsById, lines, isSelected, isSelecting, onIconClick, className = '' } = props
  const t = useT()
  const record = row.original

  const cell = (id: string, placeholder?: boolean): ReactNode => {
    const column = columnsById[id]
    // The column is missing if the user may not read its field.
    if (!column) return null
    const value = readCell(column, record)
    const isOwn = card.extra?.some((extra) => extra.id === id)
    const Cell = column.cellType === 'Date' && !isOwn ? ShortDateCell : cellOf(column)
    return Cell ? drawCell(Cell, { value, row, column, placeholder }) : String(value ?? '')
  }
  const cells = (ids: readonly string[] = []) => ids.filter((id) => isFilled(columnsById[id], record))

  return (
    <div
      role="row"
      className={`${grid.card} ${css.card} ${className}`}
      aria-selected={isSelected}
      data-plain={card.icon ? undefined : ''}
      data-one-line={isOneLine(card) ? '' : undefined}
      data-right={card.below ? undefined : card.above ? 'above' : 'none'}
      {...rowMarks(props)}
    >
      {card.icon && (
        <div role="gridcell" className={css.icon}>
          <button
            type="button"
            aria-label={t('COMMON.CHOSEN')}
            aria-pressed={isSelected}
            data-grey={isSelecting || undefined}
            onClick={() => onIconClick(row.id)}
          >
            {isSelecting && isSelected ? (
              <span className={css.chosen}>
                <Check size={18} />
              </span>
            ) : (
              cell(card.icon, true)
            )}
          </button>
        </div>
      )}
      <div role="presentation" className={css.pair}>
        <div role="gridcell" className={css.what}>
          {cell(card.title)}
        </div>
        <div role="gridcell" className={css.above} data-figure={isAmount(columnsById[card.above ?? '']) || undefined}>
          {card.above && cell(card.above)}
        </div>
      </div>
      <div role="presentation" className={css.pair}>
        <div role="gridcell" className={css.who}>
          {cells(card.second).map((id, index) => [index > 0 && ' · ', cell(id)])}
        </div>
        <div role="gridcell" className={css.below}>
          {cells(card.below).map((id) => cell(id))}
        </div>
      </div>
      {card.content && (
        <div role="gridcell" className={css.content}>
          {cell(card.content)}
        </div>
      )}
      {lines.map(({ id, title }) => (
        <div key={id} role="gridcell" className={css.line}>
          <span>{title}: </span>
          <div className={css.value}>{cell(id)}</div>
        </div>
      ))}
    </div>
  )
})

/**
 * In pixels. All cards of a list are equally high, so the list never measures them. card.module.css uses the same sizes.
 */
export function useCardHeight(card: ListCard | undefined, lines = 0) {
  const isUpright = useIsUpright()
  const isFlat = useIsScreenFrom('md') || !isUpright
  const upright = isOneLine(card) ? FLAT : TWO_LINES + (card?.content ? LINE : 0)
  return Math.ceil(remToPx((isFlat ? FLAT : upright) + lines * LINE))
}
const [FLAT, TWO_LINES, LINE] = [3, 4, 1.5]

/** In lists with nothing but a name. */
const isOneLine = (card?: ListCard) => !!card && !card.second && !card.below && !card.content

const isAmount = (column: GridColumn | undefined) => column?.cellType === 'Currency'

/** Whether a card shows the value. It leaves out amounts of 0 and the usual state of a record. */
function isFilled(column: GridColumn | undefined, record: TableRecord) {
  const value = column && readCell(column, record)
  if (isAmount(column)) return !!toNumber(value)
  return value != null && value !== '' && value !== column?.cellParams?.unless
}
