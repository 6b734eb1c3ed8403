import type { MouseEvent, TouchEvent } from 'react'
import type { TableConfig } from '../../core/settings/catalogue.ts'
import type { SortOrderStyle } from '../../data/enums.ts'
import type { EntityType } from '../../model/index.ts'
import type { Column, GridColumn, TableRecord } from '../columns.ts'
import type { SentFilter, TableFilterValue } from '../filters/filterTypes.ts'

export interface ColumnFilterEntry {
  id: string
  value: TableFilterValue
}

export interface ColumnSort {
  id: string
  desc: boolean
}

export type RowIds = Record<string, true>

/** What the user changed in a table. The arrangement of the columns is a setting instead. */
export interface TableState {
  filters: ColumnFilterEntry[]
  sortBy: ColumnSort[]
  groupBy: string[]
  searchFilterText: string
  selectedRowIds: RowIds
  /** The row that the keyboard acts on. */
  currentRow: string | undefined
  /**
   * Where that row was when it became the current one, or -1. If it has left the list, the arrow keys go on from there.
   */
  currentIndex: number
  /** The row that was selected last. Previews show it when several are selected. */
  latestRow: string | undefined
  /** A new record to which the list has not scrolled yet. */
  createdRow: string | undefined
  /** The start of a range selection. */
  lastClick: LastClick | undefined
  /** A selection whose rows are loading. Any other selection replaces it. */
  awaited: Awaited | undefined
  /** The selected record opens as soon as the list has drawn it. */
  isOpening: boolean
  /** On phones: a tap adds a row to the selection instead of opening it. */
  underPressSelect: boolean
  /** The space bar has selected a row, so the arrow keys move on without giving up the selection. */
  isTicking: boolean
  expanded: RowIds
  /** The column that is being resized, with its current width. */
  resizing: { id: string; width: number } | undefined
  /** The column that was shown last. It is highlighted for a moment. */
  newColumn: string | undefined
  /** All loaded rows are rendered for printing. */
  isPrinting: boolean
}

export interface LastClick {
  rowId: string
  selected: boolean
}

interface Awaited {
  /** The first result of a search, or the rows at these places. */
  rows: 'first' | (() => Places)
  /** The user has pressed Enter since. */
  opens?: boolean
}
export type Places = readonly [first: number, last: number]

/** Which rows a list shows, and in which order: the part of the state that saved filters contain. */
export type ListView = Pick<TableState, 'filters' | 'sortBy' | 'groupBy'>

export interface GridRow {
  /** Names the record, wherever its row is. Groups and rows that are not loaded are named by their path. */
  id: string
  index: number
  depth: number
  original: TableRecord
  subRows: GridRow[]
}

/** The inputs of a table: its rows, its columns and the properties of its list. */
export interface TableInputs {
  /** Must be the same array while nothing has changed. */
  columns: readonly Column[]
  /** An empty entry is a row that is not loaded yet. */
  data: readonly (TableRecord | null | undefined)[]
  /** Identifies a row; defaults to the record's id. */
  rowId?: (record: TableRecord) => string
  /** "server": the data arrive sorted, filtered and grouped. Otherwise the table does this itself. */
  mode?: 'server' | 'client'
  /**
   * The user's arrangement of the columns. `onArrange` stores it; without it the arrangement lasts as long as the
   * table.
   */
  arrangement?: TableConfig | null
  onArrange?: (arrangement: TableConfig | null) => void
  /** Filters that the user can change but not remove. */
  standingFilters?: () => ColumnFilterEntry[]
  /** The rows are still those of other filters, or not loaded yet. */
  pending?: boolean
  /** The sort order of the rows until the user chooses another. */
  defaultSort?: { field: string; direction: SortOrderStyle }
  /** The entity whose forms, rights and settings apply to the rows. */
  entity?: EntityType
  /**
   * The entity that the server lists. It differs from `entity` for incoming invoices, whose rows are records of their
   * own.
   */
  rowEntity?: EntityType
  /** The complete server filter for these column filters, including the conditions that always apply. */
  toFilter?: (filters: readonly ColumnFilterEntry[]) => SentFilter
  /** How many records the list has, loaded or not. Absent if all are in `data`. */
  total?: number
  /** Selected records that are not in the loaded pages. With them, records stay selected while their rows load. */
  elsewhere?: TableInputs['data']
  /** Loads the rows from one index to another, even if they are not visible. */
  loadRows?: (firstIndex: number, lastIndex: number) => Promise<void>
  /** The columns of the table, even while the list shows cards. */
  listColumns?: readonly Column[]
}

/** The grid that draws a table. */
export interface TableScreen {
  /** Focuses the grid for the keyboard and marks the current row. */
  focus: () => void
  /** Scrolls until the row is visible. */
  show: (rowIndex: number) => void
  /** The scroll position, in pixels. */
  top: number
  /** The index of the last row that is drawn at this position. */
  readonly lastRow: number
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
  /**
   * Sets inputs without notifying subscribers, and returns the function that notifies them. Only for `useTableInputs`.
   */
  receive: (inputs: Partial<TableInputs>) => () => void
  toFilter: NonNullable<TableInputs['toFilter']>
  readonly pending: boolean
  /** Returns false if the rows could not be loaded. The user has seen why. */
  loadRows: (firstIndex: number, lastIndex: number) => Promise<boolean>
  readonly listColumns: readonly Column[]
  change: (changes: Partial<TableState>) => void
  /** All columns, including hidden ones, in the user's order. */
  readonly columns: GridColumn[]
  readonly columnsById: Readonly<Record<string, GridColumn>>
  /** With the current widths, even during a resize. */
  readonly visibleColumns: GridColumn[]
  /** The visible rows: groups followed by their open rows. A record that is not loaded has no row. */
  readonly rows: GridRow[]
  /** The rows of the selected records, without groups and rows that were never loaded. */
  readonly selectedFlatRows: GridRow[]
  /** The selected row whose record previews show. */
  readonly shownRow: GridRow | undefined
  /** "loaded": all that are loaded and not in a closed group, but the list has more. */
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
  /** Restores the arrangement of the list definition. */
  resetColumns: () => void
  /** Selects all loaded records outside closed groups, or none if they are selected already. */
  toggleAllRowsSelected: () => void
  toggleRowSelected: (rowId: string, selected?: boolean) => void
  /** Selects exactly these rows. `current` is the one that the user has just selected. */
  setSelectedRows: (rowIds: string[], current?: string) => void
  /** Opens a group, or closes it and deselects its records. The keyboard goes on from there. */
  toggleRowExpanded: (rowId: string) => void
  /**
   * Resizes a column from a press on its separator until the release. From then on all columns keep their widths, also
   * those that have taken the spare width: `grownWidths` are their widths on the screen.
   */
  startResizing: (columnId: string, press: MouseEvent | TouchEvent, grownWidths?: number[]) => void
}
