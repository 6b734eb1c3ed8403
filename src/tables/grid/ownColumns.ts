import type { GridColumn } from './types.ts'

const ownColumn = (column: Pick<GridColumn, 'id' | 'width' | 'sticky' | 'cellType' | 'cellParams'>): GridColumn => ({
  title: '',
  filterType: undefined,
  filterParams: undefined,
  canSort: false,
  canGroupBy: false,
  isVisible: true,
  isGrouped: false,
  sorted: undefined,
  filterValue: undefined,
  setFilter: () => {},
  toggleGroupBy: () => {},
  toggleSortBy: () => {},
  ...column,
})

/** The place of the check boxes is always there: nothing moves when they show. */
export const SELECTION_COLUMN = ownColumn({
  id: 'selection',
  width: 32,
  sticky: 'left',
  cellType: undefined,
  cellParams: undefined,
})

/** Who is editing a row. */
export const LOCK_COLUMN = ownColumn({
  id: 'objectLock',
  width: 43,
  sticky: 'right',
  cellType: 'UserIcon',
  cellParams: { locked: true },
})

/** Opens and closes a row that has others below it. Together with the boxes it fills the room before the reading edge. */
export const RELATION_COLUMN = ownColumn({
  id: 'relation',
  width: 17,
  sticky: 'left',
  cellType: undefined,
  cellParams: undefined,
})
