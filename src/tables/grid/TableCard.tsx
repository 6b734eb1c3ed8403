import { Check } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { ListCard } from '../schema.ts'
import css from './card.module.css'
import { cardLines, filledColumns } from './cardLayout.ts'
import { cellOf } from './cells.tsx'
import grid from './grid.module.css'
import { readCell } from './rows.ts'
import { rowMarks, type TableRowProps } from './TableRow.tsx'
import type { TableInstance } from './types.ts'

interface Props extends Omit<TableRowProps, 'columns' | 'cellClassName'> {
  card: ListCard
  columnsById: TableInstance['columnsById']
  /** Taps select instead of opening. */
  isSelecting: boolean
  onIconClick: (rowId: string) => void
}

/** A record as a card, for small screens. */
export const TableCard = memo(function TableCard(props: Props) {
  const { row, card, columnsById, isSelected, isSelecting, onIconClick, className = '' } = props
  const t = useT()
  const record = row.original

  const cell = (id: string, placeholder?: boolean): ReactNode => {
    const column = columnsById[id]
    if (!column) {
      reportMissing(id)
      return null
    }
    const value = readCell(column, record)
    const Cell = cellOf(column)
    return Cell ? (
      <Cell key={id} value={value} row={row} column={column} placeholder={placeholder} />
    ) : (
      String(value ?? '')
    )
  }

  return (
    <div role="row" className={`${grid.card} ${css.card} ${className}`} aria-selected={isSelected} {...rowMarks(props)}>
      {card.icon && card.iconActs && !isSelecting && (
        <div role="gridcell" className={css.icon}>
          {cell(card.icon)}
        </div>
      )}
      {card.icon && (isSelecting || !card.iconActs) && (
        <div role="gridcell">
          <button
            type="button"
            className={css.icon}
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
              !card.iconActs && cell(card.icon, true)
            )}
          </button>
        </div>
      )}
      <div role="gridcell" className={css.text}>
        <div className={css.title}>{cell(card.title)}</div>
        {card.content && <div className={css.content}>{cell(card.content)}</div>}
        {cardLines(card, record, columnsById).map((line) => {
          const title = columnsById[line.key]?.title.trim()
          return (
            <div key={line.key} className={css.info}>
              {title && `${title}: `}
              {filledColumns(line, record, columnsById).map((id, index) => [index > 0 && ' | ', cell(id)])}
            </div>
          )
        })}
      </div>
      {!!card.secondaryIcons?.length && (
        <div role="gridcell" className={css.secondary}>
          {card.secondaryIcons.slice(0, 3).map((id) => cell(id))}
        </div>
      )}
    </div>
  )
})

const missing = new Set<string>()
function reportMissing(id: string) {
  if (missing.has(id)) return
  missing.add(id)
  console.error(
    `Missing column definition for column "${id}". You tried to render a column with this id, but it was not found in the table row instance. You probably forgot to add this column to "columns" array in the table schema.`,
  )
}
