/** What can be dragged in lists. */
export const DragItemType = {
  BASIC_TABLE_COL: 'basic-table-col',
  GROUP_CHIP: 'group-chip',
  TABLE_ROW: 'TABLE_ROW_DRAG_DROP',
} as const

export interface ColumnDragItem {
  id: string
}
