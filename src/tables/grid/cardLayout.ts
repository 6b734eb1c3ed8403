import type { CardLine, ListCard } from '../schema.ts'
import { toNumber } from './Amount.tsx'
import { readCell } from './rows.ts'
import type { GridColumn, TableRecord } from './types.ts'

type Columns = Readonly<Record<string, GridColumn>>

/** The columns of a line that are not empty for a record. */
export const filledColumns = ({ columns }: CardLine, record: TableRecord, columnsById: Columns) =>
  columns.filter((id) => {
    const column = columnsById[id]
    const value = column && readCell(column, record)
    // The cell of an amount is empty for 0.
    return column?.cellType === 'Currency' ? !!toNumber(value) : value != null && value !== ''
  })

/** The visible lines of a card that are not empty for a record. */
export const cardLines = ({ lines = [] }: ListCard, record: TableRecord, columnsById: Columns) =>
  lines.filter((line) => columnsById[line.key]?.isVisible && filledColumns(line, record, columnsById).length)

/** The height of a card in rem. It is calculated from the content, so the list never measures cards. */
export function cardHeight(card: ListCard, record: TableRecord | undefined, columnsById: Columns) {
  const shown = record
    ? cardLines(card, record, columnsById)
    : (card.lines ?? []).filter(({ key }) => columnsById[key]?.isVisible)
  return Math.max(3.5, 2 * CARD_PADDING + TITLE + shown.length * INFO_LINE + (card.content ? CONTENT : 0))
}

// card.module.css uses the same sizes
const CARD_PADDING = 0.625
const TITLE = 1.5
const INFO_LINE = 1.33
const CONTENT = 2
