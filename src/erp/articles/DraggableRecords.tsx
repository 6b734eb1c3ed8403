import { type ReactNode, useRef } from 'react'
import { useDrag } from '../../lib/dragging.ts'
import type { TableRecord } from '../../tables/columns.ts'
import { DragItemType } from '../../tables/grid/dragItems.ts'
import { indexOf, rowOf } from '../../tables/grid/useRowPresses.ts'
import { useTable } from '../../tables/grid/useTable.tsx'

interface Props {
  disabled?: boolean
  className?: string
  children: ReactNode
}

/** Makes the rows of the table inside draggable into another table. */
export function DraggableRecords({ disabled, className, children }: Props) {
  const table = useTable()
  const pressed = useRef<TableRecord>(undefined)
  const [, drag, preview] = useDrag(
    () => ({ type: DragItemType.TABLE_ROW, item: () => pressed.current ?? null, canDrag: !disabled }),
    [disabled],
  )
  return (
    <div
      ref={(element) => void drag(element)}
      className={className}
      onPointerDown={({ target }) => {
        const row = rowOf(target)
        pressed.current = row ? table.rows[indexOf(row)]?.original : undefined
        preview(row)
      }}
    >
      {children}
    </div>
  )
}
