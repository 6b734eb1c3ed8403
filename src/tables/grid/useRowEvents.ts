import {
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useRef,
} from 'react'
import { notify } from '../../core/notify.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import type { VirtualListHandle } from '../../ui/lists/VirtualList.tsx'
import { isLoaded, loadPlaces } from './loadPlaces.ts'
import { type SelectionClick, type SelectionRules, selectByClick, selectedInSight } from './selection.ts'
import type { GridRow, Places, TableInstance } from './types.ts'
import { extendsSelection, indexOf, rowOf, useRowPresses } from './useRowPresses.ts'

export interface RowEventOptions {
  selectableRows?: boolean
  selectableMultiple?: boolean
  /** Replaces selection by click. */
  onRowClick?: (event: MouseEvent, row: GridRow) => void
  /** Also called for Enter on the selected row. */
  onRowDoubleClick?: (rowId: string, row: GridRow) => void
  /** Called when a double click begins its second click, about 80 ms before `onRowDoubleClick`. */
  onRowSecondPress?: (row: GridRow) => void
  onRowContextMenu?: (event: MouseEvent, row: GridRow) => void
}

/**
 * Handles mouse, touch and keyboard events of the rows. The listeners are on the grid and its body, not on each row.
 */
export function useRowEvents(
  table: TableInstance,
  list: RefObject<VirtualListHandle | null>,
  options: RowEventOptions,
) {
  const { selectableRows = false, selectableMultiple = true } = options
  const { onRowClick, onRowDoubleClick, onRowSecondPress, onRowContextMenu } = options
  const { rows } = table
  const rules = { multiple: selectableMultiple }
  /** On phones this starts the selection mode, in which taps select rows. */
  const startSelecting = useCallback(
    (rowId: string) => {
      table.toggleRowSelected(rowId)
      const isChosen = Object.keys(table.state.selectedRowIds).length > 0
      if (selectableMultiple && isChosen) table.change({ underPressSelect: true })
    },
    [table, selectableMultiple],
  )

  const rowAt = (target: EventTarget) => {
    const element = rowOf(target)
    return element ? rows[indexOf(element)] : undefined
  }
  const recordAt = (target: EventTarget) => recordRow(rowAt(target))
  const open = (row: GridRow | undefined) => row && onRowDoubleClick?.(row.id, row)
  /** The start of the last click or double click. */
  const pressed = useRef<{ row: GridRow | undefined; at: number }>(undefined)
  /**
   * A click or double click refers to the row that was pressed first, because an update may have moved another row
   * under the pointer in between. If the first press hit no row, for example because it closed a popover, the current
   * row counts.
   */
  const meantBy = ({ timeStamp, target }: MouseEvent) => {
    const isSame = pressed.current && timeStamp - pressed.current.at < LONGEST_DOUBLE_CLICK
    return (isSame && pressed.current?.row) || recordAt(target)
  }
  const presses = useRowPresses({
    onClick: (event) => {
      const row = meantBy(event)
      if (!row) {
        const group = groupRow(rowAt(event.target))
        if (group) table.toggleRowExpanded(group.id)
      } else if (onRowClick) onRowClick(event, row)
      else if (selectableRows) selectRow(table, event, row, rules)
    },
    onLongPress: (index) => {
      const row = recordRow(rows[index])
      if (row && selectableRows) startSelecting(row.id)
    },
  })

  /** Moves to the next row or group, with Shift extending the selection. Loads the row if necessary. */
  const move = (step: number, keys: Pick<SelectionClick, 'ctrl' | 'shift'>) => {
    const { rows, selectedFlatRows: selected } = table
    const { currentRow, currentIndex, isTicking } = table.state
    const gone = currentRow && currentIndex >= 0 ? { id: currentRow, index: currentIndex } : undefined
    const from = rows.find((row) => row?.id === currentRow) ?? gone ?? selected[0]
    const next = neighbour(rows, from, step, !keys.shift)
    if (next === undefined) return
    list.current?.scrollToItem(next)
    const group = groupRow(rows[next])
    if (group) return table.change({ currentRow: group.id, awaited: undefined })
    const row = recordRow(rows[next])
    const isOnlyMoving = !keys.shift && (keys.ctrl || isTicking || selected.length > 1)
    const goOn = () => move(step, keys)
    if (!row) void whenLoaded(table, () => [next, next], goOn)
    else if (selectableMultiple && isOnlyMoving) table.change({ currentRow: row.id, awaited: undefined })
    else select(table, { rowId: row.id, ctrl: false, shift: keys.shift, toggles: false }, rules)
  }

  const openSelected = useEffectEvent(() => {
    const [row, ...others] = table.selectedFlatRows
    if (!others.length) open(row)
  })
  const { isOpening } = table.state
  useEffect(() => {
    if (!isOpening) return
    table.change({ isOpening: false })
    openSelected()
  }, [table, isOpening])

  return {
    startSelecting,
    onKeyDown: (event: KeyboardEvent) => {
      if (event.target !== event.currentTarget) return
      const { awaited, currentRow, isTicking } = table.state
      const selected = table.selectedFlatRows
      const group = awaited ? undefined : groupRow(table.rows.find((row) => row?.id === currentRow))
      if (group && (event.key === 'Enter' || event.key === ' ')) {
        event.preventDefault()
        return table.toggleRowExpanded(group.id)
      }
      if (event.key === 'Enter' && (awaited || selected.length === 1)) {
        // Otherwise the key also presses the button that gets the focus when this closes the list.
        event.preventDefault()
        if (awaited) table.change({ awaited: { ...awaited, opens: true } })
        else open(selected[0])
      }
      // The rows are still those of the previous search.
      if (!selectableRows || awaited?.rows === 'first') return
      const ctrl = event.ctrlKey || event.metaKey
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.code]
      if (step) {
        event.preventDefault()
        // Shows which row the keyboard acts on, until the mouse is used again.
        event.currentTarget.setAttribute('data-keys', '')
        move(step, { ctrl, shift: event.shiftKey })
      } else if (selectableMultiple && event.key === ' ' && currentRow) {
        event.preventDefault()
        // If the arrow keys have selected the row, the space bar does not deselect it.
        if (isTicking || selected.length > 1 || selected[0]?.id !== currentRow) table.toggleRowSelected(currentRow)
        table.change({ isTicking: true })
      } else if (selectableMultiple && ctrl && event.key.toLowerCase() === 'a') {
        event.preventDefault()
        if (table.selectedPart === 'none' || table.selectedPart === 'some') table.toggleAllRowsSelected()
      }
    },
    onMouseDown: (event: MouseEvent) => {
      event.currentTarget.removeAttribute('data-keys')
      if (event.detail < 2) pressed.current = { row: recordAt(event.target), at: event.timeStamp }
      const row = event.detail === 2 && meantBy(event)
      if (row) onRowSecondPress?.(row)
    },
    onClickCapture: (event: MouseEvent) => {
      const isForRow = selectableRows && event.detail > 0 && extendsSelection(event) && rowOf(event.target)
      if (isForRow && (event.target as Element).closest('button')) event.stopPropagation()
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

/** In milliseconds from the first press. */
const LONGEST_DOUBLE_CLICK = 1000

export function selectRow(table: TableInstance, event: MouseEvent, row: GridRow, rules: SelectionRules) {
  const click = {
    rowId: row.id,
    ctrl: event.ctrlKey || event.metaKey,
    shift: event.shiftKey,
    toggles: table.state.underPressSelect || isInSelectBox(event.target),
  }
  if (table.state.isTicking && !click.ctrl && !click.shift && !click.toggles) table.change({ isTicking: false })
  select(table, click, rules)
}

/** Selects a row, or a range as soon as its rows are loaded. */
function select(table: TableInstance, click: SelectionClick, rules: SelectionRules) {
  const select = () => selectRowBy(table, click, rules)
  if (!click.shift || !rules.multiple) return select()
  void whenLoaded(
    table,
    () => rangeTo(table, click.rowId),
    () => {
      select()
      // The rows that were loaded may have moved it out of sight.
      table.screen.current?.show(table.rows.findIndex((row) => row?.id === click.rowId))
    },
  )
}

function selectRowBy(table: TableInstance, click: SelectionClick, rules: SelectionRules) {
  const next = selectByClick(
    { selected: selectedInSight(table), last: table.state.lastClick },
    click,
    // Only a range depends on the other rows.
    click.shift ? table.rows.flatMap((other) => recordRow(other)?.id ?? []) : [],
    rules,
  )
  if (!next) return
  table.setSelectedRows(next.selected, click.rowId)
  if (!isEqual(next.last, table.state.lastClick)) table.change({ lastClick: next.last })
}

/** The places between the last click and a row. */
const rangeTo = ({ rows, state: { lastClick, groupBy } }: TableInstance, rowId: string): Places => {
  const placeOf = (id?: string) => rows.findIndex((row) => row?.id === id)
  const [start, end] = [placeOf(lastClick?.rowId), placeOf(rowId)]
  // The last click was in a group that is closed now.
  if (lastClick && start < 0 && groupBy.length > 0) return [end, end]
  return [Math.max(0, Math.min(start, end)), Math.max(start, end)]
}

/** Selects as soon as the rows at these places are loaded, unless the user does something else before. */
async function whenLoaded(table: TableInstance, placesOf: () => Places, select: () => void) {
  if (isLoaded(table, placesOf())) return select()
  table.change({ awaited: { rows: placesOf } })
  const { view } = table
  const { searchFilterText } = table.state
  const isAwaited = () => table.state.awaited?.rows === placesOf
  const wantedPlaces = () => {
    if (!isAwaited() || table.view !== view || table.state.searchFilterText !== searchFilterText) return undefined
    const [first, last] = placesOf()
    if (last - first < LONGEST_RANGE) return [first, last] as const
    notify({ text: t('LISTS_PAGES.RANGE_TOO_LONG', { most: formatNumber(LONGEST_RANGE, { minimum: 0 }) }) })
    return undefined
  }
  if (await loadPlaces(table, wantedPlaces)) selectAwaited(table, select)
  else if (isAwaited()) table.change({ awaited: undefined })
}
const LONGEST_RANGE = 1000

/** Makes a selection that has waited for its rows, and opens the record if the user has pressed Enter since. */
export function selectAwaited(table: TableInstance, select: () => void) {
  const isOpening = !!table.state.awaited?.opens
  table.change({ awaited: undefined })
  select()
  if (isOpening) table.change({ isOpening })
}

/** Returns the row if it is a loaded record, not a group. */
export const recordRow = (row: GridRow | undefined) =>
  row && !row.original.isGrouped && !row.original.skeleton ? row : undefined

const groupRow = (row: GridRow | undefined) => (row?.original.isGrouped ? row : undefined)

/**
 * The index of the next record in a direction, loaded or not, or of the first one if none is selected. If the selected
 * row has moved away, the search starts at its old position.
 */
export function neighbour(
  rows: GridRow[],
  from: { id: string; index?: number } | undefined,
  step: number,
  withGroups = false,
) {
  const direction = from ? step : 1
  const place = from ? rows.findIndex((row) => row?.id === from.id) : -1
  const isDown = Number(step > 0)
  const start = place < 0 && from?.index !== undefined ? Math.min(from.index, rows.length - isDown) - isDown : place
  for (let index = start + direction; index >= 0 && index < rows.length; index += direction)
    if (withGroups || !rows[index]?.original.isGrouped) return index
  return undefined
}

/** Marks the cells that contain a row's check box. */
export const SELECT_BOX_MARKER = 'table-row-selectbox-marker'

const isInSelectBox = (target: EventTarget) => (target as Element).closest(`[data-${SELECT_BOX_MARKER}]`) !== null
