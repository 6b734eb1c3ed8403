import type { MouseEvent, TouchEvent } from 'react'
import type { TableConfig } from '../../core/settings/catalogue.ts'
import type { SortOrderStyle } from '../../data/enums.ts'
import type { EntityType } from '../../model/index.ts'
import type { FilterParams, FilterType, TableFilterValue } from '../filters/filterTypes.ts'
import type { SentFilter } from '../listFilter.ts'
import type { CellProps, Column } from '../schema.ts'
import type { LastClick } from './selection.ts'

/** A record as the server delivers it; the grid adds the marks of groups and of rows that are still to come. */
// biome-ignore lint/suspicious/noExplicitAny: the values are the server's
export type TableRecord = Record<string, any>

export interface ColumnFilterEntry {
  id: string
  value: TableFilterValue
}

export interface ColumnSort {
  id: string
  desc: boolean
}

export type RowIds = Record<string, true>

/** What the user did to a table; nothing else keeps a part of it. The arrangement of the columns is a setting. */
export interface TableState {
  filters: ColumnFilterEntry[]
  sortBy: ColumnSort[]
  groupBy: string[]
  searchFilterText: string
  /** The saved filter that was applied or saved last. It can be saved again with the present state of the list. */
  savedFilter: number | undefined
  selectedRowIds: RowIds
  /** The row that the keyboard acts on. Previews show it when several records are selected. */
  currentRow: string | undefined
  /** A new record to which the list has not scrolled yet. */
  createdRow: string | undefined
  /** From which a range is selected. */
  lastClick: LastClick | undefined
  /** On phones: a tap selects one more row instead of opening it. */
  underPressSelect: boolean
  /** The space bar has selected a row, so the arrow keys move on without giving up the selection. */
  isTicking: boolean
  expanded: RowIds
  /** The column whose width is being dragged, with the width it has by now. */
  resizing: { id: string; width: number } | undefined
  /** The column that was shown last: it draws attention for a moment. */
  newColumn: string | undefined
  /** All loaded rows are drawn, for the printer. */
  isPrinting: boolean
}

/** Which rows a list shows, and in what order: the part of the state that saved filters contain. */
export type ListView = Pick<TableState, 'filters' | 'sortBy' | 'groupBy'>

export interface GridRow {
  /** Inside a group the path of the group stands before the record's own id: use `original.id` for the record. */
  id: string
  index: number
  depth: number
  original: TableRecord
  subRows: GridRow[]
}

/** A column of a table on screen: what its definition says, what somebody did to it, and what can be done with it. */
export interface GridColumn extends Omit<Column, 'title'> {
  title: string
  width: number
  /** The name of the standard cell, absent for one of the list's own. Alignment, editor, groups and date sections follow from it. */
  cellType: string | undefined
  // biome-ignore lint/suspicious/noExplicitAny: each cell reads parameters of its own
  cellParams: Record<string, any> | undefined
  filterType: FilterType | undefined
  filterParams: FilterParams | undefined
  canSort: boolean
  canGroupBy: boolean
  isVisible: boolean
  isGrouped: boolean
  sorted: 'ascending' | 'descending' | undefined
  filterValue: TableFilterValue | undefined
  /** An empty value takes the filter away. */
  setFilter: (value: TableFilterValue | null | undefined) => void
  toggleGroupBy: () => void
  /** Sorts by this column alone; once more turns the direction. */
  toggleSortBy: () => void
}

/** What a table is given: its rows and columns, and the properties of its list. */
export interface TableInputs {
  /** The same list as long as nothing changed. */
  columns: readonly Column[]
  /** An empty entry is a row that is not loaded yet. */
  data: readonly (TableRecord | null | undefined)[]
  /** What tells a row from the others; the record's id when left out. */
  rowId?: (record: TableRecord) => string
  /** "server": the data come sorted, filtered and grouped; else everything is there, and the table does it. */
  mode?: 'server' | 'client'
  /** How the user arranged the columns, and where it is kept. Without it the table keeps it for as long as it is there. */
  arrangement?: TableConfig | null
  onArrange?: (arrangement: TableConfig | null) => void
  /** Filters that can be changed, but are never absent. */
  standingFilters?: () => ColumnFilterEntry[]
  /** Of the rows, while the user has chosen no other. */
  defaultSort?: { field: string; direction: SortOrderStyle }
  /** The entity whose forms, rights and settings apply to the rows. */
  entity?: EntityType
  /** The entity that the server lists. It differs from `entity` for incoming invoices, which have rows of their own kind. */
  rowEntity?: EntityType
  /** What the server is asked for when the list is filtered like this, besides all that always holds. */
  toFilter?: (filters: readonly ColumnFilterEntry[]) => SentFilter
  /** How many records the list has, loaded or not. Absent if all are in `data`. */
  total?: number
  /** Selected records that stand where nothing is loaded. */
  elsewhere?: TableInputs['data']
  /** Loads the rows from one index to another, whether they are in sight or not. */
  loadRows?: (firstIndex: number, lastIndex: number) => Promise<void>
  /** The columns of the table, also while the list shows cards. */
  listColumns?: readonly Column[]
  /** A selected record stays so while its row is not loaded; the list deselects what is deleted. */
  keepsSelection?: boolean
}

/** The grid that draws a table. */
export interface TableScreen {
  focus: () => void
  /** Scrolls until the row is visible. */
  show: (rowIndex: number) => void
  /** The scroll position, in pixels. */
  top: number
}

/**
 * A table: its inputs, what the user did to it, and everything derived from both. The object stays the same; its members
 * always return the current values.
 */
export interface TableInstance extends Pick<TableInputs, 'entity' | 'rowEntity' | 'defaultSort'> {
  readonly state: TableState
  readonly view: ListView
  /** Calls the listener after every change. */
  subscribe: (listener: () => void) => () => void
  /** Sets inputs without notifying anybody, and returns the function that does. Only for `useTableInputs`. */
  receive: (inputs: Partial<TableInputs>) => () => void
  toFilter: NonNullable<TableInputs['toFilter']>
  loadRows: NonNullable<TableInputs['loadRows']>
  readonly listColumns: readonly Column[]
  change: (changes: Partial<TableState>) => void
  /** Every column, hidden ones too, in the user's order. */
  readonly columns: GridColumn[]
  readonly columnsById: Readonly<Record<string, GridColumn>>
  /** With the current widths, also while the user drags one. */
  readonly visibleColumns: GridColumn[]
  /** The rows on display: groups with what is open under them. What is not loaded yet has none. */
  readonly rows: GridRow[]
  /** The selected records' rows; never groups nor rows that were never loaded. */
  readonly selectedFlatRows: GridRow[]
  /** The selected row whose record previews show. */
  readonly shownRow: GridRow | undefined
  /** "loaded": all that are loaded, but the list has more. */
  readonly selectedPart: 'none' | 'some' | 'loaded' | 'all'
  /** How many records the list has. */
  readonly total: number
  /** Null while no grid draws the table. */
  readonly screen: { current: TableScreen | null }
  setAllFilters: (filters: ColumnFilterEntry[]) => void
  setSortBy: (sortBy: ColumnSort[]) => void
  setGroupBy: (columnIds: string[]) => void
  toggleGroupBy: (columnId: string, value?: boolean) => void
  toggleHideColumn: (columnId: string, hidden?: boolean) => void
  setColumnOrder: (columnIds: string[]) => void
  /** As the list defines them. */
  resetColumns: () => void
  /** Selects all loaded records, or none if they are selected already. */
  toggleAllRowsSelected: () => void
  toggleRowSelected: (rowId: string, selected?: boolean) => void
  /** Selects exactly these rows. `current` is the one that the user has just selected. */
  setSelectedRows: (rowIds: string[], current?: string) => void
  toggleRowExpanded: (rowId: string, expanded?: boolean) => void
  /** From a press on the line behind a column until the pointer is let go. */
  startResizing: (columnId: string, press: MouseEvent | TouchEvent) => void
}

export interface EditableCellProps extends Omit<CellProps, 'column' | 'onEdit'> {
  column: GridColumn
  /** The value as the column's kind reads it; a date that cannot be read arrives as an invalid one. */
  onEdit: (value: unknown) => void
  autoFocus?: boolean
}
