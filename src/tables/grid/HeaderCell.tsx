import { type ComponentType, type MouseEvent, type TouchEvent, useRef, useState } from 'react'
import { useDrag, useDrop } from '../../lib/dragging.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import type { GridColumn } from '../columns.ts'
import { type ColumnDragItem, DragItemType } from './dragItems.ts'
import css from './grid.module.css'
import type { stickyProps } from './sticky.ts'
import { alignmentOf } from './table.ts'
import type { TableInstance } from './types.ts'

export interface HeaderOptions {
  /** Opens a column's filter. */
  Filter?: ComponentType<{ column: GridColumn }>
  /** The column that is being resized. */
  resizingColumn?: string
  /** The column that was shown last. */
  newColumn?: string
  resizableColumns?: boolean
  noHeaderSeperator?: boolean
}

interface Props extends HeaderOptions {
  table: TableInstance
  column: GridColumn
  sticky?: ReturnType<typeof stickyProps>
  ref?: React.Ref<HTMLDivElement>
  'data-drop'?: DropSide
}

export function HeaderCell({
  table,
  column,
  sticky,
  Filter,
  resizingColumn,
  newColumn,
  resizableColumns,
  noHeaderSeperator,
  ...cell
}: Props) {
  const isResizing = resizingColumn === column.id
  return (
    <Tooltip title={column.title} hideOnClickIfUnhoverd>
      <div
        {...cell}
        {...sticky}
        role={column.title ? 'columnheader' : 'cell'}
        aria-sort={column.sorted}
        className={css.headerCell}
        data-align={alignmentOf(column)}
        data-resizing={isResizing || undefined}
        data-filtered={column.filterValue ? '' : undefined}
        data-chosen={column.chosen || undefined}
        data-new={newColumn === column.id || undefined}
        data-grows={column.grows || undefined}
        data-narrow={column.width < ROOM_FOR_TITLE || undefined}
      >
        <Heading column={column} />
        {column.filterType && Filter && !isResizing && (
          <span className={css.filter}>
            <Filter column={column} />
          </span>
        )}
        {!noHeaderSeperator && column.sticky !== 'right' && (
          <Separator
            onResize={
              resizableColumns ? (event) => table.startResizing(column.id, event, grownWidths(event)) : undefined
            }
          />
        )}
      </div>
    </Tooltip>
  )
}

/** In pixels. Narrower columns contain icons and show their title only in a tooltip. */
const ROOM_FOR_TITLE = 44

const grownWidths = ({ currentTarget }: MouseEvent | TouchEvent) =>
  [...currentTarget.closest('[role="row"]')!.querySelectorAll<HTMLElement>('[data-grows]')].map(
    ({ offsetWidth }) => offsetWidth,
  )

function Heading({ column }: { column: GridColumn }) {
  const content = (
    <>
      {column.sorted && <i className={css.triangle} />}
      <span className={css.title}>
        {column.title}
        {column.required && <span className={css.star}>*</span>}
      </span>
    </>
  )
  const onClick = column.canSort ? column.toggleSortBy : column.onTitleClick
  if (!onClick || !column.title) return <span className={css.heading}>{content}</span>
  return (
    <button type="button" className={css.heading} onClick={onClick}>
      {content}
    </button>
  )
}

function Separator({ onResize }: { onResize?: (event: MouseEvent | TouchEvent) => void }) {
  if (!onResize) return <i className={css.separator} />
  const start = (event: MouseEvent | TouchEvent) => {
    event.stopPropagation()
    onResize(event)
  }
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: columns are resized with a pointer only
    <div
      role="separator"
      aria-orientation="vertical"
      className={css.separator}
      data-resizer=""
      onMouseDown={(event) => {
        // Otherwise the press would also drag the header cell.
        event.preventDefault()
        start(event)
      }}
      onTouchStart={start}
    />
  )
}

type DropSide = 'before' | 'after'

/** A header that can be dragged to another position, and next to which other headers can be dropped. */
export function DraggableHeaderCell(props: Props) {
  const { table, column } = props
  const cell = useRef<HTMLDivElement>(null)
  const [side, setSide] = useState<DropSide>('before')
  const sideAt = (pointer: { x: number } | null): DropSide => {
    const { left, width } = cell.current!.getBoundingClientRect()
    return (pointer?.x ?? left) - left < width / 2 ? 'before' : 'after'
  }
  const [, drag] = useDrag<ColumnDragItem>({ type: DragItemType.BASIC_TABLE_COL, item: { id: column.id } })
  const [isTarget, drop] = useDrop<ColumnDragItem, void, boolean>({
    accept: DragItemType.BASIC_TABLE_COL,
    hover: (_, monitor) => setSide(sideAt(monitor.getClientOffset())),
    // Measures again, because the state may not contain the last hover yet.
    drop: (item, monitor) => {
      const order = table.columns.map(({ id }) => id)
      table.setColumnOrder(moveColumn(order, item.id, column.id, sideAt(monitor.getClientOffset())))
    },
    collect: (monitor) => monitor.isOver() && monitor.canDrop() && monitor.getItem().id !== column.id,
  })
  return (
    <HeaderCell
      {...props}
      ref={(element) => {
        cell.current = element
        drag(drop(element))
      }}
      data-drop={isTarget ? side : undefined}
    />
  )
}

function moveColumn(order: string[], id: string, target: string, side: DropSide) {
  if (id === target) return order
  const others = order.filter((other) => other !== id)
  return others.toSpliced(others.indexOf(target) + (side === 'after' ? 1 : 0), 0, id)
}
