import type { EntityType } from '../../model/index.ts'

/** The types of objects that can be dragged in lists. */
export const DragItemType = {
  BASIC_TABLE_COL: 'basic-table-col',
  GROUP_CHIP: 'group-chip',
  /** A record that is dragged to another table. */
  TABLE_ROW: 'TABLE_ROW_DRAG_DROP',
  /** A row that is dragged to another position in its grid. */
  GRID_ROW: 'grid-row',
  /** A document that is dragged to another card on a record's page. */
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
