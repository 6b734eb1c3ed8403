/** What can be dragged in lists. */
export const DragItemType = {
  BASIC_TABLE_COL: 'basic-table-col',
  GROUP_CHIP: 'group-chip',
  /** A record on its way to another table. */
  TABLE_ROW: 'TABLE_ROW_DRAG_DROP',
  /** A row on its way to another place in its grid. */
  GRID_ROW: 'grid-row',
} as const

export interface ColumnDragItem {
  id: string
}
