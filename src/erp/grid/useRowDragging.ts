import { useCallback, useRef, useState } from 'react'
import { useDrag, useDrop } from '../../lib/dragging.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { TableRecord } from '../../tables/columns.ts'
import { DragItemType } from '../../tables/grid/dragItems.ts'
import type { TableInstance } from '../../tables/grid/types.ts'
import { indexOf, rowOf } from '../../tables/grid/useRowPresses.ts'

export interface DropRules {
  disabled?: boolean
  /** Whether a row can be moved to the place of another; by default it always can. */
  canMove?: (row: TableRecord, target: TableRecord) => boolean
  /** A row was dropped on another and takes its place: before it when moved up, after it when moved down. */
  onMove?: (row: string, target: string) => void
  /** A record of another table was dropped. */
  onDropRecord?: (record: TableRecord) => void
}

interface Mark {
  row: string
  side: 'before' | 'after'
}

type Item = { row: string } | TableRecord

/**
 * Rows can be dropped on rows, records of other tables anywhere on the grid. One drag source and one drop target serve
 * all rows.
 */
export function useRowDragging(table: TableInstance, rules: DropRules) {
  const latest = useLatest(rules)
  const grasped = useRef('')
  const [dragged, connectHandle, connectRow] = useDrag(
    () => ({
      type: DragItemType.GRID_ROW,
      item: (): Item => ({ row: grasped.current }),
      collect: (monitor) => (monitor.isDragging() ? grasped.current : undefined),
    }),
    [],
  )
  const grasp = useCallback(
    (row: string, handle: HTMLElement) => {
      grasped.current = row
      connectHandle(handle)
      connectRow(handle.closest('[role=row]'))
    },
    [connectHandle, connectRow],
  )
  const [mark, setMark] = useState<Mark>()
  const [{ isMoving, takesRecord }, connect] = useDrop(
    () => ({
      accept: [DragItemType.GRID_ROW, DragItemType.TABLE_ROW],
      // Accepts rows everywhere. Only the drop knows the place: before, the position of the pointer is one frame old.
      canDrop: (_: Item, monitor) =>
        monitor.getItemType() === DragItemType.GRID_ROW || (!latest.current.disabled && !!latest.current.onDropRecord),
      hover: (item, monitor) => {
        if (monitor.getItemType() !== DragItemType.GRID_ROW) return
        const next = findMark(table, latest.current, item.row, monitor.getClientOffset())
        setMark((last) => (last?.row === next?.row && last?.side === next?.side ? last : next))
      },
      drop: (item, monitor) => {
        if (monitor.getItemType() === DragItemType.TABLE_ROW) return latest.current.onDropRecord?.(item)
        const target = findMark(table, latest.current, item.row, monitor.getClientOffset())
        if (target) latest.current.onMove?.(item.row, target.row)
      },
      collect: (monitor) => ({
        isMoving: monitor.isOver() && monitor.getItemType() === DragItemType.GRID_ROW,
        takesRecord: monitor.getItemType() === DragItemType.TABLE_ROW && monitor.canDrop(),
      }),
    }),
    [table, latest],
  )
  const ref = useCallback((element: HTMLElement | null) => void connect(element), [connect])
  return { ref, grasp, dragged, mark: isMoving ? mark : undefined, takesRecord }
}

/** Finds the row under the pointer, and on which side of it the dragged row will be inserted. */
function findMark(
  { rows }: TableInstance,
  { canMove }: DropRules,
  dragged: string,
  pointer: { x: number; y: number } | null,
): Mark | undefined {
  const element = pointer && document.elementFromPoint(pointer.x, pointer.y)
  const place = element && rowOf(element)
  const to = place ? indexOf(place) : -1
  const from = rows.findIndex(({ id }) => id === dragged)
  const [row, target] = [rows[from], rows[to]]
  if (!row || !target || row === target || !(canMove?.(row.original, target.original) ?? true)) return undefined
  return { row: target.id, side: to < from ? 'before' : 'after' }
}
