import type { CardLine, ListCard } from '../schema.ts'
import { toNumber } from './Amount.tsx'
import { readCell } from './rows.ts'
import type { GridColumn, TableRecord } from './types.ts'

type Columns = Readonly<Record<string, GridColumn>>

/** The columns of a line that have something to say about a record. */
export const filledColumns = ({ columns }: CardLine, record: TableRecord, columnsById: Columns) =>
  columns.filter((id) => {
    const column = columnsById[id]
    const value = column && readCell(column, record)
    // An amount of 0 is not drawn.
    return column?.cellType === 'Currency' ? !!toNumber(value) : value != null && value !== ''
  })

/** The lines of a card that are wanted and have something to say about a record. */
export const cardLines = ({ lines = [] }: ListCard, record: TableRecord, columnsById: Columns) =>
  lines.filter((line) => columnsById[line.key]?.isVisible && filledColumns(line, record, columnsById).length)

/** Heights follow from what a card says, so the list never has to measure one. In rem. */
export function cardHeight(card: ListCard, record: TableRecord | undefined, columnsById: Columns) {
  const shown = record
    ? cardLines(card, record, columnsById)
    : (card.lines ?? []).filter(({ key }) => columnsById[key]?.isVisible)
  return Math.max(3.5, 2 * CARD_PADDING + TITLE + shown.length * INFO_LINE + (card.content ? CONTENT : 0))
}

// the style sheet draws cards with the same figures
const CARD_PADDING = 0.625
const TITLE = 1.5
const INFO_LINE = 1.33
const CONTENT = 2
