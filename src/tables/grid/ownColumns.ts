import type { GridColumn } from '../columns.ts'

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

/** The check boxes always have their own column, so that nothing moves when they appear. */
export const SELECTION_COLUMN = ownColumn({
  id: 'selection',
  width: 32,
  sticky: 'left',
  cellType: undefined,
  cellParams: undefined,
})

/** The check boxes of lists. The text beside them begins below the title of the page. */
export const LIST_SELECTION_COLUMN = { ...SELECTION_COLUMN, width: 42 }

/** Shows who is editing a record. */
export const LOCK_COLUMN = ownColumn({
  id: 'objectLock',
  width: 42,
  sticky: 'right',
  cellType: 'UserIcon',
  cellParams: { locked: true },
})

/**
 * Opens and closes a row with subordinate rows. Together with the check boxes it fills the space before the first text
 * column.
 */
export const RELATION_COLUMN = ownColumn({
  id: 'relation',
  width: 17,
  sticky: 'left',
  cellType: undefined,
  cellParams: undefined,
})
