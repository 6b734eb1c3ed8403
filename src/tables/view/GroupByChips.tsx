import { useDrag, useDrop } from '../../lib/dragging.ts'
import { Chip } from '../../ui/look/Chip.tsx'
import type { GridColumn } from '../columns.ts'
import { type ColumnDragItem, DragItemType } from '../grid/dragItems.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import css from './toolbar.module.css'

/** The columns that a list is grouped by. They can be reordered, and column headers can be dropped here. */
export function GroupByChips() {
  const table = useTable()
  const columnsById = useTableValue((table) => table.columnsById)
  const groupBy = useTableValue(({ state }) => state.groupBy)
  const drop = ({ id }: ColumnDragItem, isChip: boolean, target: string) => {
    if (isChip) table.setGroupBy(moveTo(groupBy, id, target))
    else if (!groupBy.includes(id) && columnsById[id]?.canGroupBy)
      table.setGroupBy(groupBy.toSpliced(groupBy.indexOf(target) + 1, 0, id))
  }
  return (
    <div className={css.chips}>
      {groupBy.flatMap((id) => {
        const column = columnsById[id]
        return column ? <GroupChip key={id} column={column} onDrop={(item, isChip) => drop(item, isChip, id)} /> : []
      })}
    </div>
  )
}

/** Moves a chip to the position of the chip on which it is dropped. */
const moveTo = (order: string[], id: string, target: string) =>
  order.filter((other) => other !== id).toSpliced(order.indexOf(target), 0, id)

function GroupChip({
  column,
  onDrop,
}: {
  column: GridColumn
  onDrop: (item: ColumnDragItem, isChip: boolean) => void
}) {
  const [, drag] = useDrag<ColumnDragItem>({ type: DragItemType.GROUP_CHIP, item: { id: column.id } })
  const [, drop] = useDrop<ColumnDragItem>({
    accept: [DragItemType.BASIC_TABLE_COL, DragItemType.GROUP_CHIP],
    drop: (item, monitor) => onDrop(item, monitor.getItemType() === DragItemType.GROUP_CHIP),
  })
  return (
    <span
      ref={(element) => {
        drag(drop(element))
      }}
    >
      <Chip label={column.title} handleDelete={column.toggleGroupBy} />
    </span>
  )
}
