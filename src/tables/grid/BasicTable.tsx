import {
  type ComponentType,
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type Ref,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { mergeRefs, remToPx } from '../../lib/dom.ts'
import type { EntityType } from '../../model/index.ts'
import { type CardConfig, type RowDisplayModifiers, SELECTION_COLUMN_ID } from '../schema.ts'
import { cardHeight } from './cardLayout.ts'
import { FooterDataProvider } from './footerData.tsx'
import { GroupRow } from './GroupRow.tsx'
import css from './grid.module.css'
import { useTableStateBag } from './stateBag.tsx'
import { columnTracks } from './sticky.ts'
import { TableCard } from './TableCard.tsx'
import { TableFooter } from './TableFooter.tsx'
import { TableHeader } from './TableHeader.tsx'
import { TableRow } from './TableRow.tsx'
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
import { useDateSections } from './useDateSections.ts'
import { useFilterAnalytics } from './useFilterAnalytics.ts'
import { useRangeLoader } from './useRangeLoader.ts'
import { indexOf, rowOf, useRowPresses } from './useRowPresses.ts'
import { isInSelectBox, useRowSelection } from './useRowSelection.ts'
import { useScrollEdges } from './useScrollEdges.ts'
import { useTableEngine } from './useTableEngine.ts'
import { VirtualList, type VirtualListHandle } from './VirtualList.tsx'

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
  const {
    mode,
    cardConfig,
    pending,
    classes = {},
    lines = standardLines,
    noRowsRenderer: NoRows,
    footerData = null,
  } = props
  const { selectableRows = false, selectableMultiple = true, fitContentHeight = false, hideHeader = false } = props
  const bag = useTableStateBag()
  const card = (props.cardsView && cardConfig) || undefined

  const given = useMemo(
    () => (selectableRows && selectableMultiple ? [selectionColumn, ...props.columns] : props.columns),
    [props.columns, selectableRows, selectableMultiple],
  )
  const instance = useTableEngine({
    columns: given,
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
  const isResizing = !!state.columnResizing.isResizingColumn
  useReport(instance, columnsById, isResizing)
  useFilterAnalytics(state.filters, props.entity)

  const shownColumns = useMemo(() => visibleColumns.filter((column) => !column.isGrouped), [visibleColumns])
  const rowColumns = useKept(shownColumns, isResizing)

  const select = useRowSelection({
    instance,
    enabled: selectableRows,
    multiple: selectableMultiple,
    underPressSelect: bag?.underPressSelect,
    setUnderPressSelect: bag?.setUnderPressSelect,
    forceSelection: props.forceSelection ?? bag?.initialState?.forceSelection,
    onSelectedRowsChange: props.onSelectedRowsChange,
  })
  const setUnderPressSelect = bag?.setUnderPressSelect
  const toggleBySelecting = useCallback(
    (rowId: string) => {
      setUnderPressSelect?.(true)
      instance.toggleRowSelected(rowId)
    },
    [instance, setUnderPressSelect],
  )
  const presses = useRowPresses({
    onClick: (event, index) => rows[index] && (props.onRowClick ?? select)(event, rows[index]),
    onLongPress: (index) => {
      const row = rows[index]
      if (selectableRows && row && !row.original.isGrouped) toggleBySelecting(row.id)
    },
  })
  const openRow = (row: GridRow | undefined) => {
    if (row && !row.original.isGrouped && !row.original.skeleton) props.onRowDoubleClick?.(row.id, row)
  }
  const onDoubleClick = (event: MouseEvent) => {
    const row = rowOf(event.target)
    if (!row || isInSelectBox(event.target) || event.ctrlKey || event.shiftKey || event.metaKey) return
    openRow(rows[indexOf(row)])
  }
  const onContextMenu = (event: MouseEvent) => {
    const element = rowOf(event.target)
    const row = element && rows[indexOf(element)]
    if ((event.nativeEvent as PointerEvent).pointerType === 'touch') event.preventDefault()
    else if (row && !row.original.isGrouped) props.onRowContextMenu?.(event, row)
  }

  const [scroller, setScroller] = useState<HTMLDivElement | null>(null)
  const rootRef = useMemo(() => mergeRefs(setScroller, props.scrollRef), [props.scrollRef])
  const list = useRef<VirtualListHandle>(null)
  const width = shownColumns.reduce((sum, column) => sum + column.width, 0)
  useScrollEdges(scroller, width)
  useStartAtTop(scroller, state, bag?.searchFilterText)

  const count =
    mode === 'client' || typeof props.allItemsCount !== 'number'
      ? rows.length
      : Math.max(rows.length, props.allItemsCount)
  const onRange = useRangeLoader({
    count: mode === 'client' ? 0 : count,
    rows,
    isLoaded: (index) =>
      props.isItemLoaded?.(index, rows[index]) ?? (rows[index] !== undefined && !rows[index].original.skeleton),
    load: (start, stop) => props.loadMoreItems?.(start, stop, rows),
  })

  const rowHeight = Math.round(Number.parseFloat(String(props.rowHeightRem ?? STANDARD_ROW_REM)) * remToPx(1))
  const sections = useDateSections(rows, state, columnsById)
  const itemHeight = useMemo(() => {
    if (!card && !sections) return rowHeight
    return (index: number) => {
      const record = rows[index]?.original
      const band = sections?.has(index) ? remToPx(SECTION_REM) : 0
      if (!card || !record || record.isGrouped) return rowHeight + band
      return Math.ceil(cardHeight(card, record, columnsById) * remToPx(1)) + band
    }
  }, [card, sections, rowHeight, rows, columnsById])

  const { selectedRowIds, expanded, editModeConfig } = state
  const isSelecting = bag?.underPressSelect ?? false
  const { prepareRowDisplayModifiers } = props
  const { onCellEdit } = props
  const editCell = useCallback(
    (edit: CellEdit) => {
      const { interaction, cell } = edit
      if (interaction !== 'cancel') onCellEdit?.(edit)
      if (interaction !== 'update') endEdit(instance, cell.column.id)
    },
    [instance, onCellEdit],
  )
  const drawRow = (index: number) => {
    const row = rows[index]
    if (!row || row.original.skeleton) return <div className={css.skeleton} />
    if (row.original.isGrouped)
      return (
        <GroupRow
          row={row}
          column={columnsById[row.original.meta.groupByID]}
          isExpanded={!!expanded[row.id]}
          onToggle={() => instance.toggleRowExpanded(row.id)}
        />
      )
    const look = { row, isSelected: !!selectedRowIds[row.id], prepareRowDisplayModifiers, className: classes.row }
    return card ? (
      <TableCard
        {...look}
        card={card}
        columnsById={columnsById}
        isSelecting={isSelecting}
        onIconClick={toggleBySelecting}
      />
    ) : (
      <TableRow
        {...look}
        columns={rowColumns}
        cellClassName={classes.cell}
        editMode={editModeConfig?.row === row.id ? editModeConfig : undefined}
        onCellEdit={editCell}
      />
    )
  }
  const drawItem = (index: number) =>
    sections?.has(index) ? (
      <>
        <div className={css.section}>
          <span>{sections.get(index)}</span>
        </div>
        {drawRow(index)}
      </>
    ) : (
      drawRow(index)
    )

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget) return
    const selected = Object.keys(selectedRowIds)
    if (event.key === 'Enter' && selected.length === 1) openRow(instance.selectedFlatRows[0])
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.code]
    if (!step || !selectableRows || selected.length > 1 || !rows.length) return
    event.preventDefault()
    const current = selected.length ? rows.findIndex((row) => row?.id === selected[0]) : step === 1 ? -1 : 1
    const index = Math.min(rows.length - 1, Math.max(0, current + step))
    list.current?.scrollToItem(index)
    if (rows[index]) instance.setSelectedRows([rows[index].id])
  }

  const isEmpty = pending === false && !count && NoRows !== undefined
  const isFirstLoad = !!pending && !count
  const showsHeader = !card && !hideHeader
  const style = {
    '--columns': columnTracks(shownColumns),
    '--width': card ? '100%' : `${width}px`,
    '--rowHeight': `${rowHeight}px`,
    '--bars': card ? undefined : skeletonBars(rowColumns),
    scrollPaddingTop: showsHeader ? rowHeight + 5 : 0,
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
      data-fit={fitContentHeight || undefined}
      data-lines={lines.horizontal || undefined}
      data-columnlines={lines.vertical || undefined}
    >
      {showsHeader && (
        <TableHeader
          instance={instance}
          columns={shownColumns}
          reordableColumns={props.reordableColumns}
          resizableColumns={props.resizableColumns}
          noHeaderSeperator={props.noHeaderSeperator}
          hideHeaderTooltip={props.hideHeaderTooltip}
          className={classes.header}
        />
      )}
      {isEmpty ? (
        <div className={css.nothing}>
          <NoRows />
        </div>
      ) : (
        <div
          role="rowgroup"
          className={css.items}
          style={{ paddingBottom: props.bottomPadding }}
          onDoubleClick={onDoubleClick}
          onContextMenu={onContextMenu}
          {...presses}
        >
          {isFirstLoad ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
            Array.from({ length: 30 }, (_, index) => <div key={index} className={css.skeleton} />)
          ) : fitContentHeight || props.isVirtual === false ? (
            rows.map((row, index) => (
              <div key={row.id} role="presentation" className={css.item} data-index={index}>
                {drawItem(index)}
              </div>
            ))
          ) : (
            <VirtualList ref={list} scroller={scroller} count={count} itemHeight={itemHeight} onRange={onRange}>
              {drawItem}
            </VirtualList>
          )}
        </div>
      )}
      {props.displayFooter && !card && (
        <FooterDataProvider value={footerData}>
          <TableFooter columns={shownColumns} className={classes.footer} />
        </FooterDataProvider>
      )}
    </div>
  )
})

function endEdit(instance: TableInstance, columnId: string) {
  const { editModeConfig } = instance.state
  const columns = editModeConfig?.columns.filter((id) => id !== columnId) ?? []
  instance.setEditModeConfig(editModeConfig && columns.length ? { ...editModeConfig, columns } : null)
}

const noRecords: TableRecord[] = []
const standardLines = { horizontal: true, vertical: false }
const STANDARD_ROW_REM = 2.25
const SECTION_REM = 2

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
  const report = useTableStateBag()?.report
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
