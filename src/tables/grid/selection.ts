import type { LastClick, TableInstance } from './types.ts'

export interface SelectionClick {
  rowId: string
  /** Ctrl or Meta. */
  ctrl: boolean
  shift: boolean
  /**
   * The click toggles this row and keeps the others: it hit the check box, or the list on a phone is in selection mode.
   */
  toggles: boolean
}

export interface SelectionRules {
  multiple: boolean
  /** Only a click with Ctrl deselects a row. */
  ctrlOnly?: boolean
}

interface Selection {
  selected: string[]
  last: LastClick | undefined
}

/**
 * Returns the selection after a click, or undefined if the click changes nothing. `rowIds` are the rows that a range
 * may contain, in order.
 */
export function selectByClick(
  { selected, last }: Selection,
  { rowId, ctrl, shift, toggles }: SelectionClick,
  rowIds: readonly string[],
  { multiple, ctrlOnly = false }: SelectionRules,
): Selection | undefined {
  if (!multiple) return { selected: [rowId], last: { rowId, selected: true } }

  const start = last ? rowIds.indexOf(last.rowId) : 0
  // If the row of the last click is gone, for example in a closed group, Shift has no effect.
  if (shift && start >= 0) {
    if (ctrl && !last) return undefined
    const ends = [start, rowIds.indexOf(rowId)].sort((a, b) => a - b)
    if (ends[0]! < 0) return undefined
    const covered = new Set(rowIds.slice(ends[0], ends[1]! + 1))
    const others = ctrl ? selected.filter((id) => !covered.has(id)) : []
    return { selected: ctrl && !last?.selected ? others : [...others, ...covered], last }
  }

  const isSelected = selected.includes(rowId)
  if (ctrlOnly && isSelected && !ctrl) return undefined
  if (!ctrl && !toggles) return { selected: [rowId], last: { rowId, selected: true } }
  const others = selected.filter((id) => id !== rowId)
  return { selected: isSelected ? others : [...others, rowId], last: { rowId, selected: !isSelected } }
}

/** The selected rows to which the user adds more, without those that a search or a closed group has hidden. */
export function selectedInSight({ rows, selectedFlatRows, state: { groupBy } }: TableInstance) {
  const selected = selectedFlatRows.map(({ id }) => id)
  if (!groupBy.length || !selected.length) return selected
  const shown = new Set(rows.map((row) => row?.id))
  return selected.filter((id) => shown.has(id))
}

/** Deselects the other rows. */
export function keepSelected(table: TableInstance, isKept: (rowId: string) => boolean) {
  const selected = Object.keys(table.state.selectedRowIds)
  const kept = selected.filter(isKept)
  if (kept.length < selected.length) table.setSelectedRows(kept)
}
