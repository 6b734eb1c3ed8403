import { valueAt } from '../../lib/paths.ts'
import type { CardConfig, CardInfo } from '../schema.ts'
import { readCell } from './TableRow.tsx'
import type { GridColumn, TableRecord } from './types.ts'

/** The lines of a card that have something to say about a record. */
export function cardInfoLines({ info }: CardConfig, record: TableRecord, columnsById: Record<string, GridColumn>) {
  const hasValue = ({ type, columns }: CardInfo) =>
    columns.some((id) => {
      if (type && columnsById[id] && readCell(columnsById[id], record)) return true
      const value = valueAt(record, id)
      return value != null && value !== ''
    })
  return info.filter((line) => columnsById[line.key]?.isVisible && hasValue(line))
}

/** Heights follow from what a card says, so the list never has to measure one. In rem. */
export function cardHeight(card: CardConfig, record: TableRecord, columnsById: Record<string, GridColumn>) {
  const lines = cardInfoLines(card, record, columnsById).length
  return Math.max(3.5, 2 * CARD_PADDING + TITLE + lines * INFO_LINE + (card.content ? CONTENT : 0))
}

// the style sheet draws cards with the same figures
const CARD_PADDING = 0.625
const TITLE = 1.5
const INFO_LINE = 1.33
const CONTENT = 2
