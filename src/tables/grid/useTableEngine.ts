import { type ColumnDef, type TableState as EngineState, type ReactTable, useTable } from '@tanstack/react-table'
import { useMemo, useRef, useState } from 'react'
import { valueAt } from '../paths.ts'
import { features } from './engine.ts'
import type {
  ColumnFilterEntry,
  ColumnSort,
  EditModeConfig,
  GridColumn,
  GridColumnDef,
  GridRow,
  RowIds,
  TableInitialState,
  TableInstance,
  TableRecord,
  TableState,
} from './types.ts'

type Features = typeof features
type EngineTable = ReactTable<Features, TableRecord>

export interface TableEngineOptions {
  columns: GridColumnDef[]
  data: readonly (TableRecord | null | undefined)[]
  /** "server": the data come sorted and filtered. */
  mode?: 'server' | 'client'
  /** The data hold groups that the server made. */
  manualGroupBy?: boolean
  initialSortBy?: ColumnSort[]
  defaultHidden?: string[]
  initialState?: TableInitialState
}

export const MIN_COLUMN_WIDTH = 50
const DEFAULT_COLUMN_WIDTH = 150

/** The engine, spoken to in the words of this program; nothing else knows it. */
export function useTableEngine(options: TableEngineOptions) {
  const { columns, data, mode, manualGroupBy, initialSortBy = [], defaultHidden = [], initialState = {} } = options
  const defs = useMemo(() => columns.map((column) => ({ ...column, id: getColumnId(column) })), [columns])
  const engineColumns = useMemo(() => defs.map(toEngineColumn), [defs])
  const [start] = useState(() => ({
    sorting: initialSortBy,
    columnFilters: initialState.filters ?? [],
    rowSelection: initialState.selectedRowIds ?? {},
    columnVisibility: Object.fromEntries(defaultHidden.map((id) => [id, false])),
  }))
  const table = useTable({
    features,
    columns: engineColumns,
    defaultColumn: { filterFn: 'text', sortFn: 'value' },
    data: data as TableRecord[],
    initialState: start,
    getRowId: getTableRowId,
    columnResizeMode: 'onChange',
    manualFiltering: mode === 'server',
    manualSorting: mode === 'server',
    manualGrouping: manualGroupBy,
    groupedColumnMode: false,
    autoResetAll: false,
  })
  const [editModeConfig, setEditModeConfig] = useState<EditModeConfig | null>(null)
  const latest = useRef({ defs, editModeConfig })
  latest.current = { defs, editModeConfig }
  const [instance] = useState(() => createTableInstance(table, () => latest.current, setEditModeConfig, start))
  return { instance, table }
}

/** The id under which a column is stored and found. */
function getColumnId({ id, accessor, Header }: GridColumnDef) {
  return id ?? (typeof accessor === 'string' ? accessor : String(Header))
}

/** Under a group the path of the group stands before the row's own part. */
export function getTableRowId(record: TableRecord, index: number, parent?: { id: string }) {
  const own = String(record.id || (record.primaryKey ?? record.meta?.groupByVal ?? `r${index}`))
  return parent ? `${parent.id}.${own}` : own
}

const toEngineColumn = (column: GridColumnDef & { id: string }): ColumnDef<Features, TableRecord> => {
  const { accessor, width = DEFAULT_COLUMN_WIDTH } = column
  return {
    id: column.id,
    accessorFn: typeof accessor === 'function' ? accessor : (record) => valueAt(record, accessor ?? column.id),
    size: width,
    minSize: column.minWidth ?? Math.min(width, MIN_COLUMN_WIDTH),
    maxSize: column.maxWidth,
  }
}

type Start = { rowSelection: RowIds }

function createTableInstance(
  table: EngineTable,
  getLatest: () => { defs: (GridColumnDef & { id: string })[]; editModeConfig: EditModeConfig | null },
  setEditModeConfig: (config: EditModeConfig | null) => void,
  start: Start,
): TableInstance {
  const engineState = () => table.store.state as EngineState<Features>
  const widths = remember((sizing: Record<string, number>) =>
    // the engine keeps widths below the minimum
    Object.fromEntries(Object.keys(sizing).map((id) => [id, table.getColumn(id)?.getSize() ?? sizing[id]!])),
  )
  const translate = remember(
    (state: EngineState<Features>, editModeConfig: EditModeConfig | null): TableState => ({
      filters: state.columnFilters as ColumnFilterEntry[],
      sortBy: state.sorting,
      groupBy: state.grouping,
      selectedRowIds: state.rowSelection,
      expanded: state.expanded as RowIds,
      columnOrder: state.columnOrder,
      hiddenColumns: Object.keys(state.columnVisibility).filter((id) => !state.columnVisibility[id]),
      columnResizing: {
        columnWidths: widths(state.columnSizing),
        isResizingColumn: state.columnResizing.isResizingColumn || undefined,
      },
      editModeConfig,
    }),
  )
  const columnsOf = remember((...[defs, , ...state]: ColumnInputs) => {
    const order = new Map(state[0].map((id, index) => [id, index]))
    const place = (column: { id: string }) => order.get(column.id) ?? order.size
    const side = { left: -1, right: 1 }
    return defs
      .map((def) => toGridColumn(def, instance, table, state))
      .sort((a, b) => (a.sticky ? side[a.sticky] : 0) - (b.sticky ? side[b.sticky] : 0) || place(a) - place(b))
  })
  const visible = remember((columns: GridColumn[]) => columns.filter((column) => column.isVisible))
  const rowById = (id: string) => table.getCoreRowModel().rowsById[id]

  const instance: TableInstance = {
    get state() {
      return translate(engineState(), getLatest().editModeConfig)
    },
    get columns() {
      const state = engineState()
      return columnsOf(
        getLatest().defs,
        state.columnSizing,
        state.columnOrder,
        state.columnVisibility,
        state.sorting,
        state.columnFilters,
        state.grouping,
      )
    },
    get visibleColumns() {
      return visible(instance.columns)
    },
    get rows() {
      return table.getRowModel().rows as GridRow[]
    },
    get selectedFlatRows() {
      return selectedIds(instance.state.selectedRowIds).flatMap((id) => rowById(id) ?? []) as GridRow[]
    },
    get isAllRowsSelected() {
      const { selectedRowIds } = instance.state
      const ids = leafIds(table.getCoreRowModel().rows as GridRow[])
      return ids.length > 0 && ids.every((id) => selectedRowIds[id])
    },
    setAllFilters: (filters) => table.setColumnFilters(filters),
    setSortBy: (sortBy) => table.setSorting(sortBy),
    setGroupBy: (columnIds) => table.setGrouping(columnIds),
    toggleGroupBy: (columnId, value) =>
      table.setGrouping((groupBy) => {
        const others = groupBy.filter((id) => id !== columnId)
        return (value ?? !groupBy.includes(columnId)) ? [...others, columnId] : others
      }),
    setHiddenColumns: (columnIds) =>
      table.setColumnVisibility(Object.fromEntries(columnIds.map((columnId) => [columnId, false]))),
    toggleHideColumn: (columnId, hidden) =>
      table.setColumnVisibility((visibility) => ({
        ...visibility,
        [columnId]: hidden === undefined ? visibility[columnId] === false : !hidden,
      })),
    setColumnOrder: (columnIds) => table.setColumnOrder(columnIds),
    toggleAllRowsSelected: (selected = !instance.isAllRowsSelected) =>
      instance.setSelectedRows(selected ? leafIds(table.getCoreRowModel().rows as GridRow[]) : []),
    toggleRowSelected: (rowId, selected) => {
      const row = rowById(rowId) as GridRow | undefined
      const ids = row ? leafIds([row]) : [rowId]
      const { selectedRowIds } = instance.state
      const value = selected ?? !ids.every((id) => selectedRowIds[id])
      const others = selectedIds(selectedRowIds).filter((id) => !ids.includes(id))
      instance.setSelectedRows(value ? [...others, ...ids] : others)
    },
    setSelectedRows: (rowIds) => table.setRowSelection(Object.fromEntries(rowIds.map((id) => [id, true as const]))),
    resetSelection: () => table.setRowSelection(start.rowSelection),
    toggleRowExpanded: (rowId, expanded) =>
      table.setExpanded((state) => {
        const { [rowId]: open, ...others } = state as Record<string, boolean>
        return (expanded ?? !open) ? { ...others, [rowId]: true } : others
      }),
    toggleAllRowsExpanded: (expanded) => {
      const parents = Object.values(table.getCoreRowModel().rowsById).filter((row) => row.subRows.length)
      const open = expanded ?? !Object.keys(instance.state.expanded).length
      table.setExpanded(open ? Object.fromEntries(parents.map((row) => [row.id, true])) : {})
    },
    setEditModeConfig,
    startResizing: (columnId, press) => {
      const header = table.getFlatHeaders().find(({ column }) => column.id === columnId)
      header?.getResizeHandler()(press)
    },
  }
  return instance
}

type ColumnState = [
  columnOrder: string[],
  columnVisibility: Record<string, boolean>,
  sorting: ColumnSort[],
  columnFilters: { id: string; value: unknown }[],
  grouping: string[],
]
type ColumnInputs = [defs: (GridColumnDef & { id: string })[], columnSizing: Record<string, number>, ...ColumnState]

function toGridColumn(
  def: GridColumnDef & { id: string },
  instance: TableInstance,
  table: EngineTable,
  [, visibility, sorting, filters, grouping]: ColumnState,
): GridColumn {
  const { id } = def
  const sort = sorting.find((entry) => entry.id === id)
  return {
    ...def,
    width: table.getColumn(id)?.getSize() ?? def.width ?? DEFAULT_COLUMN_WIDTH,
    canFilter: !def.disableFilters && !!def.accessor,
    canSort: !def.disableSortBy && !!def.accessor,
    canGroupBy: !def.disableGroupBy && !!def.accessor,
    isVisible: visibility[id] !== false,
    isGrouped: grouping.includes(id),
    sorted: sort && (sort.desc ? 'descending' : 'ascending'),
    filterValue: filters.find((filter) => filter.id === id)?.value as GridColumn['filterValue'],
    setFilter: (value) => {
      const others = instance.state.filters.filter((filter) => filter.id !== id)
      instance.setAllFilters(value ? [...others, { id, value }] : others)
    },
    toggleGroupBy: () => instance.toggleGroupBy(id),
    toggleSortBy: () => instance.setSortBy([{ id, desc: sort ? !sort.desc : false }]),
  }
}

const selectedIds = (ids: Record<string, boolean>) => Object.keys(ids).filter((id) => ids[id])

/** The records under these rows: neither groups nor what is still to come. */
const leafIds = (rows: GridRow[]): string[] =>
  rows.flatMap((row) => {
    if (!row || row.original.skeleton) return []
    return row.original.isGrouped ? leafIds(row.subRows) : [row.id]
  })

/** The last result again while all arguments are the same. */
function remember<A extends unknown[], R>(compute: (...args: A) => R) {
  let last: A | undefined
  let result: R
  return (...args: A) => {
    if (!last || args.some((arg, index) => arg !== last![index])) {
      result = compute(...args)
      last = args
    }
    return result
  }
}
