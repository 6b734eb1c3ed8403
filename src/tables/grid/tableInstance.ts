import type { Column, TableState as EngineState, ReactTable } from '@tanstack/react-table'
import { isEqual } from '../../lib/equal.ts'
import type { features } from './engine.ts'
import type { ColumnFilterEntry, GridColumn, GridRow, RowIds, TableInstance, TableRecord, TableState } from './types.ts'

type Features = typeof features
type EngineTable = ReactTable<Features, TableRecord>
type EngineColumn = Column<Features, TableRecord>
type State = EngineState<Features>

/** The one place where the engine's words become those of this program. */
export function createTableInstance(table: EngineTable, startSelection: RowIds): TableInstance {
  const engineState = () => table.store.state as State
  const hiddenIn = remember((visibility: State['columnVisibility']) =>
    Object.keys(visibility).filter((id) => !visibility[id]),
  )
  // the engine remembers widths below the minimum; what counts is what is shown
  const widthsIn = remember((sizes: State['columnSizing'], resizing: string | false) => ({
    columnWidths: Object.fromEntries(
      Object.keys(sizes).map((id) => [id, table.getColumn(id)?.getSize() ?? sizes[id]!]),
    ),
    isResizingColumn: resizing || undefined,
  }))
  const translate = remember(
    (state: State): TableState => ({
      filters: state.columnFilters as ColumnFilterEntry[],
      sortBy: state.sorting,
      groupBy: state.grouping,
      selectedRowIds: state.rowSelection,
      expanded: state.expanded as RowIds,
      columnOrder: state.columnOrder,
      hiddenColumns: hiddenIn(state.columnVisibility),
      columnResizing: widthsIn(state.columnSizing, state.columnResizing.isResizingColumn),
      editModeConfig: state.editMode,
    }),
  )
  // columns are new when something about them changed, not with every selection
  const columnsOf = remember(
    (
      columns: EngineColumn[],
      _sizes: State['columnSizing'],
      columnVisibility: State['columnVisibility'],
      sorting: State['sorting'],
      columnFilters: State['columnFilters'],
      grouping: State['grouping'],
    ) =>
      columns
        .map((column) => toGridColumn(column, { columnVisibility, sorting, columnFilters, grouping }, instance))
        .sort((a, b) => sideOf(a.sticky) - sideOf(b.sticky)),
  )
  const visible = remember((columns: GridColumn[]) => columns.filter((column) => column.isVisible))
  const allRows = () => table.getCoreRowModel().rows as GridRow[]
  const rowById = (id: string) => table.getCoreRowModel().rowsById[id] as GridRow | undefined

  const instance: TableInstance = {
    get state() {
      return translate(engineState())
    },
    get columns() {
      const { columnSizing, columnVisibility, sorting, columnFilters, grouping } = engineState()
      return columnsOf(table.getAllLeafColumns(), columnSizing, columnVisibility, sorting, columnFilters, grouping)
    },
    get visibleColumns() {
      return visible(instance.columns)
    },
    get rows() {
      return table.getRowModel().rows as GridRow[]
    },
    get selectedFlatRows() {
      return idsOf(instance.state.selectedRowIds).flatMap((id) => rowById(id) ?? [])
    },
    get isAllRowsSelected() {
      const { selectedRowIds } = instance.state
      const ids = recordIds(allRows())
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
    toggleHideColumn: (columnId, hidden = engineState().columnVisibility[columnId] !== false) =>
      table.setColumnVisibility((visibility) => ({ ...visibility, [columnId]: !hidden })),
    setColumnOrder: (columnIds) => table.setColumnOrder(columnIds),
    toggleAllRowsSelected: (selected = !instance.isAllRowsSelected) =>
      instance.setSelectedRows(selected ? recordIds(allRows()) : []),
    toggleRowSelected: (rowId, selected) => {
      const row = rowById(rowId)
      const ids = row ? recordIds([row]) : [rowId]
      const { selectedRowIds } = instance.state
      const others = idsOf(selectedRowIds).filter((id) => !ids.includes(id))
      const isWanted = selected ?? !ids.every((id) => selectedRowIds[id])
      instance.setSelectedRows(isWanted ? [...others, ...ids] : others)
    },
    // The second click of a double click selects what the first one has selected.
    setSelectedRows: (rowIds) =>
      table.setRowSelection((selected) => {
        const next = toRowIds(rowIds)
        return isEqual(selected, next) ? selected : next
      }),
    resetSelection: () => table.setRowSelection(startSelection),
    toggleRowExpanded: (rowId, expanded = !instance.state.expanded[rowId]) =>
      table.setExpanded((state) => {
        const others = idsOf(state as RowIds).filter((id) => id !== rowId)
        return toRowIds(expanded ? [...others, rowId] : others)
      }),
    toggleAllRowsExpanded: (expanded = !idsOf(instance.state.expanded).length) => {
      const parents = Object.values(table.getCoreRowModel().rowsById).filter((row) => row.subRows.length)
      table.setExpanded(toRowIds(expanded ? parents.map(({ id }) => id) : []))
    },
    setEditModeConfig: (config) => table.baseAtoms.editMode.set(config),
    startResizing: (columnId, press) => {
      const header = table.getFlatHeaders().find(({ column }) => column.id === columnId)
      header?.getResizeHandler()(press)
    },
  }
  return instance
}

type ColumnState = Pick<State, 'columnVisibility' | 'sorting' | 'columnFilters' | 'grouping'>

function toGridColumn(
  engineColumn: EngineColumn,
  { columnVisibility, sorting, columnFilters, grouping }: ColumnState,
  instance: TableInstance,
): GridColumn {
  const { id } = engineColumn
  const column = engineColumn.columnDef.meta!
  const sort = sorting.find((entry) => entry.id === id)
  return {
    ...column,
    width: engineColumn.getSize(),
    canFilter: !column.disableFilters && !!column.accessor,
    canSort: !column.disableSortBy && !!column.accessor,
    canGroupBy: !column.disableGroupBy && !!column.accessor,
    isVisible: columnVisibility[id] !== false,
    isGrouped: grouping.includes(id),
    sorted: sort && (sort.desc ? 'descending' : 'ascending'),
    filterValue: columnFilters.find((filter) => filter.id === id)?.value as GridColumn['filterValue'],
    setFilter: (value) => {
      const others = instance.state.filters.filter((filter) => filter.id !== id)
      instance.setAllFilters(value ? [...others, { id, value }] : others)
    },
    toggleGroupBy: () => instance.toggleGroupBy(id),
    toggleSortBy: () => instance.setSortBy([{ id, desc: sort ? !sort.desc : false }]),
  }
}

/** Columns stay at their edge whatever order the user chose. */
const sideOf = (sticky: GridColumn['sticky']) => (sticky ? { left: -1, right: 1 }[sticky] : 0)

const idsOf = (ids: RowIds) => Object.keys(ids)
const toRowIds = (ids: string[]): RowIds => Object.fromEntries(ids.map((id) => [id, true as const]))

/** The records among these rows and below them: neither groups nor what is still to come. */
const recordIds = (rows: GridRow[]): string[] =>
  rows.flatMap((row) => {
    if (!row || row.original.skeleton) return []
    return row.original.isGrouped ? recordIds(row.subRows) : [row.id]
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
