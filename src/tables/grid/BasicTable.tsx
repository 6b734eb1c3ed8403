import {
  type ComponentType,
  type CSSProperties,
  type MouseEvent,
  memo,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { mergeRefs, remToPx } from '../../lib/dom.ts'
import type { EntityType } from '../../model/index.ts'
import { type CardConfig, type RowDisplayModifiers, SELECTION_COLUMN_ID } from '../schema.ts'
import { FooterDataProvider } from './footerData.tsx'
import css from './grid.module.css'
import { useGridSurroundings } from './stateBag.tsx'
import { columnTracks } from './sticky.ts'
import { TableBody } from './TableBody.tsx'
import { TableFooter } from './TableFooter.tsx'
import { TableHeader } from './TableHeader.tsx'
import type {
  CellEdit,
  ColumnSort,
  GridColumn,
  GridColumnDef,
  GridRow,
  TableInstance,
  TableRecord,
  TableState,
} from './types.ts'
import { useFilterAnalytics } from './useFilterAnalytics.ts'
import { useRowEvents } from './useRowEvents.ts'
import { useScrollEdges } from './useScrollEdges.ts'
import { useTableEngine } from './useTableEngine.ts'
import type { VirtualListHandle } from './VirtualList.tsx'

export interface BasicTableProps {
  /** The same list as long as nothing changed: a new one is a new table. */
  columns: GridColumnDef[]
  /** An empty entry is a row that is not loaded yet. */
  data?: readonly (TableRecord | null | undefined)[]
  /** "server": the data come sorted and filtered; "client": everything is there, and the grid sorts and filters. */
  mode?: 'server' | 'client'
  /** How many rows the list has; "rowsLength" counts those present. */
  allItemsCount?: number | 'rowsLength'
  loadMoreItems?: (startIndex: number, stopIndex: number, rows: GridRow[]) => unknown
  isItemLoaded?: (index: number, row: GridRow | undefined) => boolean
  /** Groups come from the server, as rows of their own. */
  manualGroupBy?: boolean
  pending?: boolean
  noRowsRenderer?: ComponentType
  initialSortBy?: ColumnSort[]
  defaultHidden?: string[]
  entity?: EntityType
  cardsView?: boolean
  cardConfig?: CardConfig | null
  /** false draws every row. */
  isVirtual?: boolean
  /** The grid is as high as its rows and does not scroll. */
  fitContentHeight?: boolean
  rowHeightRem?: number | string
  /** Room below the last row, as a CSS length. */
  bottomPadding?: string
  displayFooter?: boolean
  footerData?: TableRecord | null
  reordableColumns?: boolean
  resizableColumns?: boolean
  noHeaderSeperator?: boolean
  hideHeaderTooltip?: boolean
  hideHeader?: boolean
  selectableRows?: boolean
  selectableMultiple?: boolean
  forceSelection?: boolean
  onSelectedRowsChange?: (rows: GridRow[]) => void
  /** Takes the place of selecting by click. */
  onRowClick?: (event: MouseEvent, row: GridRow) => void
  /** Also for Enter on the selected row. */
  onRowDoubleClick?: (rowId: string, row: GridRow) => void
  onRowContextMenu?: (event: MouseEvent, row: GridRow) => void
  /** The edits of cells that `setEditModeConfig` opened, as they happen. */
  onCellEdit?: (edit: CellEdit) => void
  prepareRowDisplayModifiers?: (record: TableRecord) => RowDisplayModifiers
  /** Lines between the rows, and between the columns. */
  lines?: { horizontal: boolean; vertical: boolean }
  scrollRef?: Ref<HTMLDivElement>
  className?: string
  classes?: { header?: string; row?: string; cell?: string; footer?: string }
  ref?: Ref<TableInstance>
}

/** The one grid of the program. It also works without a state bag around it. */
export const BasicTable = memo(function BasicTable(props: BasicTableProps) {
  const { mode, allItemsCount, pending, cardConfig, noRowsRenderer: NoRows } = props
  const { selectableRows = false, selectableMultiple = true, lines = standardLines, classes = {} } = props
  const bag = useGridSurroundings()
  const card = (props.cardsView && cardConfig) || undefined

  const givenColumns = useMemo(
    () => (selectableRows && selectableMultiple ? [selectionColumn, ...props.columns] : props.columns),
    [props.columns, selectableRows, selectableMultiple],
  )
  const instance = useTableEngine({
    columns: givenColumns,
    data: props.data ?? noRecords,
    mode,
    manualGroupBy: props.manualGroupBy,
    initialSortBy: props.initialSortBy,
    defaultHidden: [...(props.defaultHidden ?? []), SELECTION_COLUMN_ID],
    initialState: bag?.initialState,
  })
  useImperativeHandle(props.ref, () => instance, [instance])
  const { state, rows, columns, visibleColumns } = instance
  const columnsById = useMemo(() => Object.fromEntries(columns.map((column) => [column.id, column])), [columns])
  const { isResizingColumn } = state.columnResizing
  const isResizing = !!isResizingColumn
  useReport(instance, columnsById, isResizing)
  useFilterAnalytics(state.filters, props.entity)

  const list = useRef<VirtualListHandle>(null)
  const { startSelecting, onKeyDown, bodyListeners } = useRowEvents(instance, list, props)

  const shownColumns = useMemo(() => visibleColumns.filter((column) => !column.isGrouped), [visibleColumns])
  const rowColumns = useKept(shownColumns, isResizing)
  const width = shownColumns.reduce((sum, column) => sum + column.width, 0)
  const rowHeight = Math.round(Number.parseFloat(String(props.rowHeightRem ?? STANDARD_ROW_REM)) * remToPx(1))
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null)
  const rootRef = useMemo(() => mergeRefs(setScroller, props.scrollRef), [props.scrollRef])
  useScrollEdges(scroller, width)
  // Nothing to scroll: asking the browser would only make it lay out the page.
  useStartAtTop(rows.length > 0 ? scroller : null, state, bag?.searchFilterText)

  const isCounted = mode !== 'client' && typeof allItemsCount === 'number'
  const count = isCounted ? Math.max(rows.length, allItemsCount) : rows.length
  const showsHeader = !card && !props.hideHeader
  const style = {
    '--columns': columnTracks(shownColumns),
    '--width': card ? '100%' : `${width}px`,
    '--rowHeight': `${rowHeight}px`,
    '--bars': card ? undefined : skeletonBars(rowColumns),
    // rows that the keyboard reaches do not hide under the header
    scrollPaddingTop: showsHeader ? remToPx(HEADER_REM) + 1 : 0,
  } as CSSProperties

  return (
    <div
      ref={rootRef}
      className={`${css.root} ${props.className ?? ''}`}
      role="grid"
      aria-rowcount={count}
      aria-multiselectable={selectableRows && selectableMultiple}
      tabIndex={0}
      onKeyDown={onKeyDown}
      style={style}
      data-fit={props.fitContentHeight || undefined}
      data-lines={lines.horizontal || undefined}
      data-columnlines={lines.vertical || undefined}
    >
      {showsHeader && (
        <TableHeader
          instance={instance}
          columns={shownColumns}
          selected={shownColumns[0]?.id === SELECTION_COLUMN_ID ? selectedPart(instance) : undefined}
          resizingColumn={isResizingColumn}
          reordableColumns={props.reordableColumns}
          resizableColumns={props.resizableColumns}
          noHeaderSeperator={props.noHeaderSeperator}
          hideHeaderTooltip={props.hideHeaderTooltip}
          className={classes.header}
        />
      )}
      {NoRows && pending === false && !count ? (
        <div className={css.nothing}>
          <NoRows />
        </div>
      ) : (
        <div role="rowgroup" className={css.items} style={{ paddingBottom: props.bottomPadding }} {...bodyListeners}>
          {pending && !count ? (
            <SkeletonRows />
          ) : (
            <TableBody
              ref={list}
              instance={instance}
              count={count}
              columns={rowColumns}
              columnsById={columnsById}
              card={card}
              rowHeight={rowHeight}
              scroller={scroller}
              drawsAll={props.fitContentHeight || props.isVirtual === false}
              startSelecting={startSelecting}
              mode={mode}
              loadMoreItems={props.loadMoreItems}
              isItemLoaded={props.isItemLoaded}
              prepareRowDisplayModifiers={props.prepareRowDisplayModifiers}
              classes={classes}
              onCellEdit={props.onCellEdit}
            />
          )}
        </div>
      )}
      {props.displayFooter && !card && (
        <FooterDataProvider value={props.footerData ?? null}>
          <TableFooter columns={shownColumns} className={classes.footer} />
        </FooterDataProvider>
      )}
    </div>
  )
})

const selectedPart = ({ state, isAllRowsSelected }: TableInstance) => {
  if (!Object.keys(state.selectedRowIds).length) return 'none'
  return isAllRowsSelected ? 'all' : 'some'
}

/** As many as any screen is high. */
const SkeletonRows = () => Array.from({ length: 40 }, (_, index) => <div key={index} className={css.skeleton} />)

const noRecords: TableRecord[] = []
const standardLines = { horizontal: true, vertical: false }
const STANDARD_ROW_REM = 2.25
const HEADER_REM = 2.25

const selectionColumn: GridColumnDef = {
  id: SELECTION_COLUMN_ID,
  width: 48,
  minWidth: 48,
  maxWidth: 48,
  sticky: 'left',
  disableColumnVisibility: true,
}

/** Tells the screen around the grid what happened in it; a column that is being resized only once it is let go. */
function useReport(instance: TableInstance, columnsById: Record<string, GridColumn>, isResizing: boolean) {
  const report = useGridSurroundings()?.report
  const { state: tableState, visibleColumns } = instance
  useLayoutEffect(() => {
    if (!isResizing) report?.({ tableInstance: instance, tableState, visibleColumns, columnsById })
  }, [report, instance, tableState, visibleColumns, columnsById, isResizing])
}

/** Another sort, filter, search or grouping is another list: it begins with its first row. */
function useStartAtTop(
  scroller: HTMLElement | null,
  { sortBy, filters, groupBy }: TableState,
  searched: string | undefined,
) {
  const view = useRef<unknown[]>(undefined)
  useLayoutEffect(() => {
    const next = [sortBy, filters, groupBy, searched]
    if (view.current?.some((part, index) => part !== next[index])) scroller?.scrollTo({ top: 0 })
    view.current = next
  }, [scroller, sortBy, filters, groupBy, searched])
}

/** The value from before for as long as it is kept. */
function useKept<T>(value: T, isKept: boolean) {
  const [last, setLast] = useState(value)
  if (!isKept && last !== value) setLast(value)
  return isKept ? last : value
}

/** One background picture draws the bars of a row that is still to come. */
function skeletonBars(columns: GridColumn[]) {
  let left = 0
  const bars = columns.flatMap(({ id, width }) => {
    const start = left + 7
    left += width
    return id === SELECTION_COLUMN_ID ? [] : `var(--bar) ${start}px 50% / ${Math.round(width * 0.6)}px 10px no-repeat`
  })
  return bars.join(', ')
}
