import { useDrag, useDrop } from 'react-dnd'
import { Chip } from '../../ui/Chip.tsx'
import { type ColumnDragItem, DragItemType } from '../grid/dragItems.ts'
import type { GridColumn, TableInstance } from '../grid/types.ts'
import css from './toolbar.module.css'

/** The columns by which a list is grouped; they can be put into another order, and headers can be dropped among them. */
export function GroupByChips({ instance }: { instance: TableInstance }) {
  const { groupBy } = instance.state
  if (!groupBy.length) return null
  const columns = instance.columns
  const drop = ({ id }: ColumnDragItem, isChip: boolean, target: string) => {
    if (isChip) instance.setGroupBy(moveTo(groupBy, id, target))
    else if (!groupBy.includes(id) && columns.find((column) => column.id === id)?.canGroupBy)
      instance.setGroupBy(groupBy.toSpliced(groupBy.indexOf(target) + 1, 0, id))
  }
  return (
    <div className={css.chips}>
      {groupBy.flatMap((id) => {
        const column = columns.find((other) => other.id === id)
        return column ? <GroupChip key={id} column={column} onDrop={(item, isChip) => drop(item, isChip, id)} /> : []
      })}
    </div>
  )
}

/** A chip takes the place of the one on which it is dropped. */
export const moveTo = (order: string[], id: string, target: string) =>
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
      <Chip label={String(column.Header)} handleDelete={column.toggleGroupBy} />
    </span>
  )
}
