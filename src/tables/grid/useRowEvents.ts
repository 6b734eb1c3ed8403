import { type KeyboardEvent, type MouseEvent, type RefObject, useCallback, useRef } from 'react'
import { isEqual } from '../../lib/equal.ts'
import type { VirtualListHandle } from '../../ui/lists/VirtualList.tsx'
import type { BasicTableProps } from './BasicTable.tsx'
import { type SelectionRules, selectByClick } from './selection.ts'
import type { GridRow, TableInstance } from './types.ts'
import { indexOf, rowOf, useRowPresses } from './useRowPresses.ts'

type Options = Pick<
  BasicTableProps,
  'selectableRows' | 'selectableMultiple' | 'onRowClick' | 'onRowDoubleClick' | 'onRowContextMenu'
>

/** What pointer, finger and keyboard do with the rows. The listeners stand on the grid or on its body, not on every row. */
export function useRowEvents(table: TableInstance, list: RefObject<VirtualListHandle | null>, options: Options) {
  const { selectableRows = false, selectableMultiple = true, onRowClick, onRowDoubleClick, onRowContextMenu } = options
  const { rows } = table
  /** On phones this begins the mode in which taps select. */
  const startSelecting = useCallback(
    (rowId: string) => {
      table.toggleRowSelected(rowId)
      if (Object.keys(table.state.selectedRowIds).length) table.change({ underPressSelect: true })
    },
    [table],
  )

  const recordAt = (target: EventTarget) => {
    const element = rowOf(target)
    return element ? recordRow(rows[indexOf(element)]) : undefined
  }
  const open = (row: GridRow | undefined) => row && onRowDoubleClick?.(row.id, row)
  /** Where the last click or double click began. */
  const pressed = useRef<{ row: GridRow | undefined; at: number }>(undefined)
  /**
   * What was pressed first is meant by the rest of a click and of a double click: meanwhile an answer may have brought
   * another row under the pointer, or none. A first half that closed what lay over the list has met no row.
   */
  const meantBy = ({ timeStamp, target }: MouseEvent) => {
    const isSame = pressed.current && timeStamp - pressed.current.at < LONGEST_DOUBLE_CLICK
    return (isSame && pressed.current?.row) || recordAt(target)
  }
  const presses = useRowPresses({
    onClick: (event) => {
      const row = meantBy(event)
      if (!row) return
      if (onRowClick) onRowClick(event, row)
      else if (selectableRows) selectRow(table, event, row, { multiple: selectableMultiple })
    },
    onLongPress: (index) => {
      const row = recordRow(rows[index])
      if (row && selectableRows) startSelecting(row.id)
    },
  })

  return {
    startSelecting,
    onKeyDown: (event: KeyboardEvent) => {
      if (event.target !== event.currentTarget) return
      const selected = table.selectedFlatRows
      if (event.key === 'Enter' && selected.length === 1) {
        // Otherwise the key also presses the button that gets the focus when this closes the list.
        event.preventDefault()
        open(selected[0])
      }
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.code]
      if (!step || !selectableRows || selected.length > 1) return
      event.preventDefault()
      const next = neighbour(rows, selected[0], step)
      if (next === undefined) return
      list.current?.scrollToItem(next)
      table.setSelectedRows([rows[next]!.id])
    },
    onMouseDown: (event: MouseEvent) => {
      if (event.detail < 2) pressed.current = { row: recordAt(event.target), at: event.timeStamp }
    },
    onClickCapture: (event: MouseEvent) => {
      // A button that takes its row away would else be pressed in the next row, too.
      if (event.detail > 1 && recordAt(event.target)?.id !== meantBy(event)?.id) event.stopPropagation()
    },
    onDoubleClick: (event: MouseEvent) => {
      if (isInSelectBox(event.target) || event.ctrlKey || event.shiftKey || event.metaKey) return
      open(meantBy(event))
    },
    bodyListeners: {
      ...presses,
      onContextMenu: (event: MouseEvent) => {
        const row = recordAt(event.target)
        if ((event.nativeEvent as PointerEvent).pointerType === 'touch') event.preventDefault()
        else if (row) onRowContextMenu?.(event, row)
      },
    },
  }
}

/** In ms, from the first press on. */
const LONGEST_DOUBLE_CLICK = 1000

export function selectRow(table: TableInstance, event: MouseEvent, row: GridRow, rules: SelectionRules) {
  const { selectedRowIds, lastClick, underPressSelect } = table.state
  const next = selectByClick(
    { selected: Object.keys(selectedRowIds), last: lastClick },
    {
      rowId: row.id,
      ctrl: event.ctrlKey || event.metaKey,
      shift: event.shiftKey,
      toggles: underPressSelect || isInSelectBox(event.target),
    },
    // Only a range has to do with other rows.
    event.shiftKey ? table.rows.flatMap((other) => recordRow(other)?.id ?? []) : [],
    rules,
  )
  if (!next) return
  // The second half of a double click says nothing new.
  if (!isEqual(next.last, lastClick)) table.change({ lastClick: next.last })
  table.setSelectedRows(next.selected)
}

/** The row, unless it is the head of a group or still to come. */
const recordRow = (row: GridRow | undefined) =>
  row && !row.original.isGrouped && !row.original.skeleton ? row : undefined

/**
 * Where the next record stands in a direction; the first one when none is selected. From a row that has moved away one
 * goes on where it stood.
 */
export function neighbour(rows: GridRow[], from: { id: string; index?: number } | undefined, step: number) {
  const direction = from ? step : 1
  const place = from ? rows.findIndex((row) => row?.id === from.id) : -1
  const start = place < 0 && from?.index !== undefined ? from.index - Number(step > 0) : place
  for (let index = start + direction; index >= 0 && index < rows.length; index += direction)
    if (recordRow(rows[index])) return index
  return undefined
}

/** Marks the cells with a row's check box. */
export const SELECT_BOX_MARKER = 'table-row-selectbox-marker'

const isInSelectBox = (target: EventTarget) => (target as Element).closest(`[data-${SELECT_BOX_MARKER}]`) !== null
