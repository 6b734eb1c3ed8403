import type { ComponentType, MouseEvent, ReactNode, TouchEvent } from 'react'
import type { DataType, FilterParams, FilterType, TableFilterValue } from '../filters/filterTypes.ts'
import type { CellProps } from '../schema.ts'

/** A record as the server delivers it; the grid adds the marks of groups, sections and rows that are still to come. */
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

export interface EditModeConfig {
  row: string
  columns: string[]
  autoFocus?: string
}

/** What the user has done to a table. Lists store parts of it, so the names stay as they are. */
export interface TableState {
  filters: ColumnFilterEntry[]
  sortBy: ColumnSort[]
  groupBy: string[]
  selectedRowIds: RowIds
  expanded: RowIds
  columnOrder: string[]
  hiddenColumns: string[]
  columnResizing: { columnWidths: Record<string, number>; isResizingColumn?: string }
  editModeConfig: EditModeConfig | null
}

export interface GridRow {
  /** Inside a group the path of the group stands before the record's own id: use `original.id` for the record. */
  id: string
  index: number
  depth: number
  original: TableRecord
  subRows: GridRow[]
}

/** A footer cell reads its value from the table's footer record. */
export interface FooterCellProps {
  column: GridColumn
}

/** What a caller says about a column. */
export interface GridColumnDef {
  /** Stored in people's layouts: an id never changes. Left out, it is the accessor's path. */
  id?: string
  /** The dotted path of the value shown, or a function of the record. */
  accessor?: string | ((record: TableRecord) => unknown)
  Header?: ReactNode
  Cell?: ComponentType<CellProps>
  Footer?: ComponentType<FooterCellProps>
  /** The control in the column's header that filters by it. */
  Filter?: ComponentType<{ column: GridColumn }>
  /** Replaces the standard editor while the cell is in edit mode. */
  EditableCell?: ComponentType<EditableCellProps>
  width?: number
  minWidth?: number
  maxWidth?: number
  sticky?: 'left' | 'right'
  alignment?: 'left' | 'center' | 'right'
  dataType?: DataType | (string & {})
  filterType?: FilterType
  filterParams?: FilterParams
  // biome-ignore lint/suspicious/noExplicitAny: each cell reads parameters of its own
  cellParams?: Record<string, any>
  isPrimaryFilter?: boolean
  /** The groups under which column choosers list it, outermost first. */
  filterSubgroupPath?: string[]
  quickSearchable?: boolean
  order?: number
  required?: boolean
  headerClass?: string
  disableSortBy?: boolean
  disableGroupBy?: boolean
  disableFilters?: boolean
  disableResizing?: boolean
  disableOrder?: boolean
  disableColumnVisibility?: boolean
}

/** A column of a mounted grid: what the caller said, what the user did, and what can be done with it. */
export interface GridColumn extends GridColumnDef {
  id: string
  width: number
  canFilter: boolean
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

/** A mounted grid as toolbars, filters and data loading see it. The object stays the same; its members always tell the present state. */
export interface TableInstance {
  readonly state: TableState
  /** Every column, hidden ones too, in the user's order. */
  readonly columns: GridColumn[]
  readonly visibleColumns: GridColumn[]
  /** The rows on display: groups with what is open under them. */
  readonly rows: GridRow[]
  /** The selected records' rows; never groups nor rows that are still to come. */
  readonly selectedFlatRows: GridRow[]
  readonly isAllRowsSelected: boolean
  setAllFilters: (filters: ColumnFilterEntry[]) => void
  setSortBy: (sortBy: ColumnSort[]) => void
  setGroupBy: (columnIds: string[]) => void
  toggleGroupBy: (columnId: string, value?: boolean) => void
  setHiddenColumns: (columnIds: string[]) => void
  toggleHideColumn: (columnId: string, hidden?: boolean) => void
  setColumnOrder: (columnIds: string[]) => void
  toggleAllRowsSelected: (selected?: boolean) => void
  toggleRowSelected: (rowId: string, selected?: boolean) => void
  /** Selects exactly these rows. */
  setSelectedRows: (rowIds: string[]) => void
  /** Back to the selection with which the table began. */
  resetSelection: () => void
  toggleRowExpanded: (rowId: string, expanded?: boolean) => void
  toggleAllRowsExpanded: (expanded?: boolean) => void
  setEditModeConfig: (config: EditModeConfig | null) => void
  /** From a press on the line behind a column until the pointer is let go. */
  startResizing: (columnId: string, press: MouseEvent | TouchEvent) => void
}

export interface TableInitialState {
  selectedRowIds?: RowIds
  filters?: ColumnFilterEntry[]
  /** Keeps the column of check boxes in sight. */
  forceSelection?: boolean
}

/** What the grid tells the screen around it. */
interface GridReport {
  /** Null until the grid has mounted. */
  tableState: TableState | null
  tableInstance: TableInstance | null
  columnsById: Record<string, GridColumn>
  visibleColumns: GridColumn[] | null
}

/** What the screen around it tells the grid. */
export interface GridSurroundings {
  /** On phones: a tap selects one more row instead of opening it. */
  underPressSelect: boolean
  setUnderPressSelect: (active: boolean) => void
  searchFilterText: string
  setSearchFilterText: (text: string) => void
  initialState?: TableInitialState
  report: (present: GridReport) => void
}

/** What a table shares with the screen around it. */
export type TableStateBag = GridReport & GridSurroundings

/** How an edit ended: still typing, left, or given up. */
export type EditInteraction = 'update' | 'blur' | 'cancel'

export interface CellEdit {
  cell: { row: GridRow; column: GridColumn; value: unknown }
  /** As the column's kind reads it; a date that cannot be read arrives as an invalid one. */
  value: unknown
  valueChanged: boolean
  interaction: EditInteraction
}

export interface EditableCellProps extends Omit<CellProps, 'column' | 'onEdit'> {
  column: GridColumn
  onEdit: (value: unknown, interaction: EditInteraction) => void
  autoFocus?: boolean
}
