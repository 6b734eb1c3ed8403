import { notifyOnce } from '../../core/notify.ts'
import type { TableConfig } from '../../core/settings/catalogue.ts'
import { findText, language, t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { remember } from '../../lib/remember.ts'
import { arrange, withColumns } from '../arrangement.ts'
import { type CellName, type Column, filterOf, type GridColumn, standardCellOf } from '../columns.ts'
import { type FilterParams, FilterType } from '../filters/filterTypes.ts'
import { dragWidth } from './dragWidth.ts'
import { allRows, filterRows, groupRows, openRows, recordIds, rowKeeper, selectionKeeper, sortRows } from './rows.ts'
import { keepSelected, selectedInSight } from './selection.ts'
import type { ColumnFilterEntry, GridRow, ListView, RowIds, TableInputs, TableInstance, TableState } from './types.ts'

const noRows: GridRow[] = []
const noConditions = () => ({ filter: [] })
const untouched: TableState = {
  filters: [],
  sortBy: [],
  groupBy: [],
  searchFilterText: '',
  selectedRowIds: {},
  currentRow: undefined,
  currentIndex: -1,
  latestRow: undefined,
  createdRow: undefined,
  lastClick: undefined,
  awaited: undefined,
  isOpening: false,
  underPressSelect: false,
  isTicking: false,
  expanded: {},
  resizing: undefined,
  newColumn: undefined,
  isPrinting: false,
}

/** Creates a table from its inputs. `start` is the initial state, for example the filters from an address. */
export function createTable(given: Partial<TableInputs> = {}, start: Partial<TableState> = {}): TableInstance {
  let inputs: TableInputs = { columns: [], data: [], ...given }
  let state = { ...untouched, ...start }
  let tellInputs = () => {}
  const listeners = new Set<() => void>()
  const tell = () => {
    for (const listener of [...listeners]) listener()
  }

  const change = (changes: Partial<TableState>) => {
    const next = { ...state, ...changes, ...(changes.filters && { filters: withStanding(changes.filters) }) }
    // Another sort order, filter or grouping resets the selection and closes all groups.
    const isOther = (['filters', 'sortBy', 'groupBy'] as const).some((key) => next[key] !== state[key])
    if (isOther)
      Object.assign(next, {
        selectedRowIds: {},
        currentRow: undefined,
        lastClick: undefined,
        expanded: {},
      })
    // The user has gone on, so the list no longer scrolls to a new record.
    if (isOther || next.searchFilterText !== state.searchFilterText) next.createdRow = undefined
    if (next.currentRow !== state.currentRow || next.currentIndex < 0)
      next.currentIndex = next.currentRow ? table.rows.findIndex((row) => row?.id === next.currentRow) : -1
    if (!Object.keys(next.selectedRowIds).length) Object.assign(next, { underPressSelect: false, isTicking: false })
    state = next
    tell()
  }
  const keep = (arrangement: TableConfig | null) => {
    // The setting returns the arrangement with the next render. Until then the table uses this one.
    inputs = { ...inputs, arrangement }
    inputs.onArrange?.(arrangement)
    tell()
  }
  const rearrange = (changes: Parameters<typeof withColumns>[1], order = inputs.arrangement?.order) =>
    keep(withColumns({ ...inputs.arrangement, ...(order && { order }) }, changes))

  const keepRows = rowKeeper()
  const ownRows = () => keepRows(inputs.data, inputs.rowId)
  const byId = remember((rows: GridRow[]) => new Map(allRows(rows).map((row) => [row.id, row])))
  const shownRows = remember(
    (
      rows: GridRow[],
      columns: TableInputs['columns'],
      mode: TableInputs['mode'],
      { filters, sortBy, groupBy }: ListView,
    ) => {
      if (mode === 'server') return rows
      return groupRows(sortRows(filterRows(rows, filters, columns), sortBy[0], columns), groupBy, columns)
    },
  )
  // Returns the same object while its parts are the same.
  const viewOf = remember((filters: ListView['filters'], sortBy: ListView['sortBy'], groupBy: ListView['groupBy']) => ({
    filters,
    sortBy,
    groupBy,
  }))
  const openedRows = remember(openRows)
  const keepSelectedRows = selectionKeeper()
  const keepElsewhere = rowKeeper()
  const selectedRows = remember((ids: RowIds, rows: GridRow[], elsewhere: GridRow[] | undefined) => {
    const selected = Object.keys(ids)
    if (!selected.length) return noRows
    return elsewhere
      ? keepSelectedRows(selected, byId(rows), elsewhere)
      : selected.flatMap((id) => byId(rows).get(id) ?? [])
  })

  // Rebuilds the columns when their properties change, but not when the selection changes.
  const columnsOf = remember(
    (columns: TableInputs['columns'], arrangement: TableInputs['arrangement'], view: ListView, _language: string) => {
      const canGrow = columns.some(({ names }) => names) && !isResized(arrangement)
      return arrange(columns, arrangement).map((column) => {
        const drawn = toGridColumn(column, view, inputs.mode, table)
        const width = canGrow && column.names ? leastWidth(drawn.width) : drawn.width
        return { ...drawn, width, grows: canGrow && (column.names || isText(column)) }
      })
    },
  )
  const withWidth = remember((columns: GridColumn[], resizing: TableState['resizing']) =>
    resizing
      ? columns.map((column) => (column.id === resizing.id ? { ...column, width: resizing.width } : column))
      : columns,
  )
  const columnsById = remember((columns: GridColumn[]) =>
    Object.fromEntries(columns.map((column) => [column.id, column])),
  )
  const visibleColumns = remember((columns: GridColumn[]) => columns.filter((column) => column.isVisible))

  /** Excludes records in closed groups, because the user must see what is selected and changed. */
  const shownRecordIds = () => recordIds(table.rows.filter(({ original }) => !original.isGrouped))

  const withStanding = (filters: ColumnFilterEntry[]) => {
    const missing = inputs.standingFilters?.().filter(({ id }) => !filters.some((filter) => filter.id === id)) ?? []
    return missing.length ? [...filters, ...missing] : filters
  }

  const table: TableInstance = {
    get state() {
      return state
    },
    get view() {
      return viewOf(state.filters, state.sortBy, state.groupBy)
    },
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    receive(next) {
      const isNews = Object.entries(next).some(([key, value]) => inputs[key as keyof TableInputs] !== value)
      if (isNews) {
        inputs = { ...inputs, ...next }
        tellInputs = () => tell()
      }
      return tellInputs
    },
    get entity() {
      return inputs.entity
    },
    get rowEntity() {
      return inputs.rowEntity
    },
    get toFilter() {
      return inputs.toFilter ?? noConditions
    },
    get pending() {
      return !!inputs.pending
    },
    loadRows: async (firstIndex, lastIndex) =>
      (inputs.loadRows?.(firstIndex, lastIndex) ?? Promise.resolve()).then(
        () => true,
        () => false,
      ),
    get defaultSort() {
      return inputs.defaultSort
    },
    get listColumns() {
      return inputs.listColumns ?? inputs.columns
    },
    change,
    get columns() {
      return columnsOf(inputs.columns, inputs.arrangement, table.view, language())
    },
    get columnsById() {
      return columnsById(table.columns)
    },
    get visibleColumns() {
      return withWidth(visibleColumns(table.columns), state.resizing)
    },
    get rows() {
      return openedRows(shownRows(ownRows(), inputs.columns, inputs.mode, table.view), state.expanded)
    },
    get selectedFlatRows() {
      return selectedRows(state.selectedRowIds, ownRows(), inputs.elsewhere && keepElsewhere(inputs.elsewhere))
    },
    get shownRow() {
      const rows = table.selectedFlatRows
      return rows.find(({ id }) => id === state.latestRow) ?? rows[0]
    },
    get selectedPart() {
      const selected = table.selectedFlatRows.length
      if (!selected) return 'none'
      const shown = shownRecordIds()
      if (!shown.length || !shown.every((id) => state.selectedRowIds[id])) return 'some'
      return selected < table.total ? 'loaded' : 'all'
    },
    get total() {
      return inputs.total ?? ownRows().length
    },
    screen: { current: null },
    setAllFilters: (filters) => change({ filters }),
    setSortBy: (sortBy) => change({ sortBy }),
    setGroupBy: (groupBy) => change({ groupBy }),
    toggleGroupBy(columnId, value = !state.groupBy.includes(columnId)) {
      const others = state.groupBy.filter((id) => id !== columnId)
      change({ groupBy: value ? [...others, columnId] : others })
    },
    toggleHideColumn(columnId, hidden = table.columnsById[columnId]?.isVisible) {
      if (hidden) return rearrange({ [columnId]: { hidden } })
      const others = table.columns.filter(({ id }) => id !== columnId)
      const [shown, rest] = [others.filter(({ isVisible }) => isVisible), others.filter(({ isVisible }) => !isVisible)]
      // A column that is shown again comes last.
      rearrange({ [columnId]: { hidden: false } }, [...shown.map(idOf), columnId, ...rest.map(idOf)])
      change({ newColumn: columnId })
    },
    setColumnOrder: (order) => rearrange({}, order),
    resetColumns: () => keep(null),
    toggleAllRowsSelected() {
      const shown = shownRecordIds()
      if (!shown.length && table.rows.some(({ original }) => original.isGrouped))
        notifyOnce({ text: t('LISTS_PAGES.GROUPS_CLOSED') })
      else table.setSelectedRows(['loaded', 'all'].includes(table.selectedPart) ? [] : shown)
    },
    toggleRowSelected(rowId, selected) {
      const row = byId(ownRows()).get(rowId)
      const ids = row ? recordIds([row]) : [rowId]
      const others = selectedInSight(table).filter((id) => !ids.includes(id))
      const isWanted = selected ?? !ids.every((id) => state.selectedRowIds[id])
      table.setSelectedRows(isWanted ? [...others, ...ids] : others, ids[0])
    },
    setSelectedRows(rowIds, current) {
      const selectedRowIds = Object.fromEntries(rowIds.map((id) => [id, true as const]))
      const isKept = !!state.currentRow && (!rowIds.length || !!selectedRowIds[state.currentRow])
      const currentRow = current ?? (isKept ? state.currentRow : rowIds[0])
      // The second click of a double click repeats the selection of the first one.
      if (isEqual(selectedRowIds, state.selectedRowIds)) {
        if (currentRow !== state.currentRow || state.awaited) change({ currentRow, awaited: undefined })
        return
      }
      const lastClick = rowIds.length === 1 ? { rowId: rowIds[0]!, selected: true } : state.lastClick
      change({
        selectedRowIds,
        currentRow,
        latestRow: currentRow,
        lastClick,
        awaited: undefined,
        createdRow: undefined,
      })
    },
    toggleRowExpanded(rowId) {
      const { [rowId]: isOpen, ...others } = state.expanded
      const hidden = new Set(isOpen && recordIds(table.rows.find((row) => row?.id === rowId)?.subRows ?? []))
      keepSelected(table, (id) => !hidden.has(id))
      change({ expanded: isOpen ? others : { ...others, [rowId]: true }, currentRow: rowId })
    },
    startResizing(id, press, grownWidths = []) {
      const grown = table.visibleColumns.filter(({ grows }) => grows)
      const kept = Object.fromEntries(
        grown.flatMap(({ id }, index) => (grownWidths[index] ? [[id, { width: grownWidths[index] }]] : [])),
      )
      const column = table.columnsById[id]
      if (!column) return
      if (Object.keys(kept).length) rearrange(kept)
      // The column begins with its width on screen, which can be greater than its own.
      dragWidth(press, { ...column, ...kept[id] }, (width, isDone) => {
        change({ resizing: isDone ? undefined : { id, width } })
        if (isDone) rearrange({ [id]: { width } })
      })
    },
  }
  return table
}

const idOf = ({ id }: GridColumn) => id
/**
 * The minimum width of a name in pixels. It can be narrower than its column is defined, so that more lists fit on the
 * screen.
 */
const leastWidth = (width: number) => Math.min(width, Math.max(260, width - 96))
/** Whether a column contains long texts, such as names of companies. */
const isText = ({ width = 0, alignment }: Column) => width >= 250 && alignment !== 'right'
const isResized = (arrangement: TableInputs['arrangement']) =>
  Object.values(arrangement?.columns ?? {}).some(({ width }) => width)

const DEFAULT_COLUMN_WIDTH = 150

function toGridColumn(
  column: Column,
  { filters, sortBy, groupBy }: ListView,
  mode: TableInputs['mode'],
  table: TableInstance,
): GridColumn {
  const { id, cell = 'Text', filter, title = '' } = column
  const [titleKey, options] = typeof title === 'string' ? [title] : title
  const cellType = standardCellOf({ cell })
  const filterName = filterOf(column)
  const sort = sortBy.find((entry) => entry.id === id)
  const filterValue = filters.find((entry) => entry.id === id)?.value
  return {
    ...column,
    title: findText(titleKey, options) ?? titleKey,
    width: column.width ?? DEFAULT_COLUMN_WIDTH,
    cellType,
    cellParams: typeof cell === 'object' ? cell : undefined,
    filterType: filterName && FilterType[filterName],
    filterParams: typeof filter === 'object' ? (filter as FilterParams) : undefined,
    canSort: column.sortable ?? mode !== 'server',
    canGroupBy: column.groupable !== false,
    isVisible: !column.hidden,
    isGrouped: groupBy.includes(id),
    sorted: sort && (sort.desc ? 'descending' : 'ascending'),
    // Editors cannot show a value that could not be read.
    filterValue: filterValue?.filterType === FilterType.Unknown ? { ...filterValue, value: undefined } : filterValue,
    setFilter(value) {
      const others = table.state.filters.filter((entry) => entry.id !== id)
      table.setAllFilters(value ? [...others, { id, value }] : others)
    },
    toggleGroupBy: () => table.toggleGroupBy(id),
    toggleSortBy: () => table.setSortBy([{ id, desc: sort ? !sort.desc : false }]),
  }
}

/** Numbers are aligned right, everything else left. */
export const alignmentOf = ({ alignment, cellType }: Pick<GridColumn, 'alignment' | 'cellType'>) =>
  alignment ?? (figures.includes(cellType as CellName) ? 'right' : 'left')
const figures: CellName[] = ['Currency', 'Number', 'Percentage']
