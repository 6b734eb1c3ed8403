import { type MouseEvent, useCallback, useEffect, useRef } from 'react'
import { useLatest } from '../../lib/useLatest.ts'
import { SELECTION_COLUMN_ID } from '../schema.ts'
import { type LastClick, type SelectionRules, selectByClick } from './selection.ts'
import type { GridRow, TableInstance } from './types.ts'

interface Options extends Omit<SelectionRules, 'isSelectable'> {
  instance: TableInstance
  enabled: boolean
  isSelectable?: (row: GridRow) => boolean
  underPressSelect?: boolean
  setUnderPressSelect?: (active: boolean) => void
  /** Keeps the column of check boxes in sight; else it shows while more than one row is selected. */
  forceSelection?: boolean
  onSelectedRowsChange?: (rows: GridRow[]) => void
}

/** Selects rows by clicks: gives the click handler and keeps everything that depends on the selection in step. */
export function useRowSelection(options: Options) {
  const { instance, forceSelection = false, underPressSelect = false } = options
  const latest = useLatest(options)
  const last = useRef<LastClick>(undefined)
  const { selectedRowIds, sortBy, filters, groupBy } = instance.state
  const { rows } = instance
  const isGrouped = groupBy.length > 0

  const view = useRef({ sortBy, filters, groupBy })
  useEffect(() => {
    const before = view.current
    view.current = { sortBy, filters, groupBy }
    if (before.sortBy === sortBy && before.filters === filters && before.groupBy === groupBy) return
    last.current = undefined
    instance.resetSelection()
  }, [instance, sortBy, filters, groupBy])

  // rows are new with every page: only those who listen are told about records that were exchanged under a selection
  const { enabled, multiple } = options
  useEffect(() => {
    if (!enabled) return
    const { onSelectedRowsChange, setUnderPressSelect } = latest.current
    const count = Object.keys(selectedRowIds).length
    onSelectedRowsChange?.(count ? instance.selectedFlatRows : [])
    if (!count) setUnderPressSelect?.(false)
  }, [instance, latest, enabled, selectedRowIds, rows])

  useEffect(() => {
    if (!enabled || !multiple || isGrouped) return
    const isWanted = forceSelection || Object.keys(selectedRowIds).length > 1
    const isHidden = instance.state.hiddenColumns.includes(SELECTION_COLUMN_ID)
    if (isWanted === isHidden) instance.toggleHideColumn(SELECTION_COLUMN_ID, !isWanted)
  }, [instance, enabled, multiple, isGrouped, forceSelection, selectedRowIds])

  return useCallback(
    (event: MouseEvent, row: GridRow) => {
      const rules = latest.current
      if (!rules.enabled || row.original.isGrouped) return
      // Only a range has to do with other rows.
      const records = event.shiftKey
        ? instance.rows.filter((other) => other && !other.original.isGrouped && !other.original.skeleton)
        : []
      const next = selectByClick(
        { selected: Object.keys(instance.state.selectedRowIds), last: last.current },
        {
          rowId: row.id,
          ctrl: event.ctrlKey || event.metaKey,
          shift: event.shiftKey,
          toggles: underPressSelect || isInSelectBox(event.target),
        },
        records.map((other) => other.id),
        {
          ...rules,
          isSelectable: rules.isSelectable && ((id) => rules.isSelectable!(records.find((other) => other.id === id)!)),
        },
      )
      if (!next) return
      last.current = next.last
      instance.setSelectedRows(next.selected)
    },
    [instance, latest, underPressSelect],
  )
}

/** Marks the cells with a row's check box. */
export const SELECT_BOX_MARKER = 'table-row-selectbox-marker'

export const isInSelectBox = (target: EventTarget) =>
  (target as Element).closest(`[data-${SELECT_BOX_MARKER}]`) !== null
