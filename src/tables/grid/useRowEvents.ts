import { type KeyboardEvent, type MouseEvent, type RefObject, useCallback } from 'react'
import type { BasicTableProps } from './BasicTable.tsx'
import { useGridSurroundings } from './stateBag.tsx'
import type { GridRow, TableInstance } from './types.ts'
import { indexOf, rowOf, useRowPresses } from './useRowPresses.ts'
import { isInSelectBox, useRowSelection } from './useRowSelection.ts'
import type { VirtualListHandle } from './VirtualList.tsx'

type Options = Pick<
  BasicTableProps,
  | 'selectableRows'
  | 'selectableMultiple'
  | 'forceSelection'
  | 'onSelectedRowsChange'
  | 'onRowClick'
  | 'onRowDoubleClick'
  | 'onRowContextMenu'
>

/** What pointer, finger and keyboard do with the rows. The listeners stand on the grid and on its body, not on every row. */
export function useRowEvents(instance: TableInstance, list: RefObject<VirtualListHandle | null>, options: Options) {
  const { selectableRows = false, selectableMultiple = true, onRowClick, onRowDoubleClick, onRowContextMenu } = options
  const bag = useGridSurroundings()
  const { rows } = instance
  const setUnderPressSelect = bag?.setUnderPressSelect

  const select = useRowSelection({
    instance,
    enabled: selectableRows,
    multiple: selectableMultiple,
    underPressSelect: bag?.underPressSelect,
    setUnderPressSelect,
    forceSelection: options.forceSelection ?? bag?.initialState?.forceSelection,
    onSelectedRowsChange: options.onSelectedRowsChange,
  })
  /** On phones this begins the mode in which taps select. */
  const startSelecting = useCallback(
    (rowId: string) => {
      setUnderPressSelect?.(true)
      instance.toggleRowSelected(rowId)
    },
    [instance, setUnderPressSelect],
  )

  const recordAt = (target: EventTarget) => {
    const element = rowOf(target)
    return element ? recordRow(rows[indexOf(element)]) : undefined
  }
  const open = (row: GridRow | undefined) => row && onRowDoubleClick?.(row.id, row)
  const presses = useRowPresses({
    onClick: (event, index) => {
      const row = recordRow(rows[index])
      if (row) (onRowClick ?? select)(event, row)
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
      const selected = Object.keys(instance.state.selectedRowIds)
      if (event.key === 'Enter' && selected.length === 1) open(instance.selectedFlatRows[0])
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.code]
      if (!step || !selectableRows || selected.length > 1) return
      event.preventDefault()
      const next = neighbour(rows, selected[0], step)
      if (next === undefined) return
      list.current?.scrollToItem(next)
      instance.setSelectedRows([rows[next]!.id])
    },
    bodyListeners: {
      ...presses,
      onDoubleClick: (event: MouseEvent) => {
        if (isInSelectBox(event.target) || event.ctrlKey || event.shiftKey || event.metaKey) return
        open(recordAt(event.target))
      },
      onContextMenu: (event: MouseEvent) => {
        const row = recordAt(event.target)
        if ((event.nativeEvent as PointerEvent).pointerType === 'touch') event.preventDefault()
        else if (row) onRowContextMenu?.(event, row)
      },
    },
  }
}

/** The row, unless it is the head of a group or still to come. */
const recordRow = (row: GridRow | undefined) =>
  row && !row.original.isGrouped && !row.original.skeleton ? row : undefined

/** Where the next record stands in a direction; the first one when none is selected. */
function neighbour(rows: GridRow[], selectedId: string | undefined, step: number) {
  const start = selectedId === undefined ? -1 : rows.findIndex((row) => row?.id === selectedId)
  const direction = selectedId === undefined ? 1 : step
  for (let index = start + direction; index >= 0 && index < rows.length; index += direction)
    if (recordRow(rows[index])) return index
  return undefined
}
