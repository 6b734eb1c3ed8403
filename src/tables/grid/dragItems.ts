import type { EntityType } from '../../model/index.ts'

/** What can be dragged in lists. */
export const DragItemType = {
  BASIC_TABLE_COL: 'basic-table-col',
  GROUP_CHIP: 'group-chip',
  /** A record on its way to another table. */
  TABLE_ROW: 'TABLE_ROW_DRAG_DROP',
  /** A row on its way to another place in its grid. */
  GRID_ROW: 'grid-row',
  /** A document on its way from one card of a file to another. */
  FILE_CARD: 'file-card-widget',
} as const

export interface ColumnDragItem {
  id: string
}

export interface FileCardDragItem {
  entity: EntityType
  id: number | string
  number: unknown
}
