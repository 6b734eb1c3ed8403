import {
  type ComponentType,
  type CSSProperties,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { t } from '../../i18n/texts.ts'
import { mergeRefs, remToPx, useRemToPx } from '../../lib/dom.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { VirtualListHandle } from '../../ui/lists/VirtualList.tsx'
import type { Column, GridColumn, ListCard, TableRecord } from '../columns.ts'
import css from './grid.module.css'
import { LIST_SELECTION_COLUMN, LOCK_COLUMN, SELECTION_COLUMN } from './ownColumns.ts'
import { columnTracks, FOOTER_REM, mostWidth } from './sticky.ts'
import { type BodyOptions, TableBody } from './TableBody.tsx'
import { useCardHeight } from './TableCard.tsx'
import { TableFooter } from './TableFooter.tsx'
import { TableHeader } from './TableHeader.tsx'
import { createTable } from './table.ts'
import type { GridRow, TableInputs, TableInstance, TableState } from './types.ts'
import { useDrawnColumns } from './useDrawnColumns.ts'
import { type RowEventOptions, useRowEvents } from './useRowEvents.ts'
import { useScrollEdges } from './useScrollEdges.ts'
import { TableContext, useTableInputs, useTableValue } from './useTable.tsx'

export interface BasicTableProps
  extends Partial<Pick<TableInputs, 'columns' | 'data' | 'mode' | 'arrangement' | 'onArrange'>>,
    RowEventOptions,
    BodyOptions {
  /** A table that the surrounding screen also uses. Omit `columns` and `data` if it already has them. */
  table?: TableInstance
  /** The total number of rows; "rowsLength" counts the loaded ones. */
  allItemsCount?: number | 'rowsLength'
  pending?: boolean
  /** Shown if there are no rows. */
  noRowsRenderer?: ReactNode
  cardsView?: boolean
  cardConfig?: ListCard | null
  /** False renders all rows. */
  isVirtual?: boolean
  /** The grid is as high as its rows and does not scroll. */
  fitContentHeight?: boolean
  rowHeightRem?: number | string
  /** Space below the last row, as a CSS length. */
  bottomPadding?: string
  displayFooter?: boolean
  footerData?: TableRecord | null
  /** Printed above the rows. */
  printHead?: ReactNode
  reordableColumns?: boolean
  resizableColumns?: boolean
  noHeaderSeperator?: boolean
  /** Always shows the check boxes. By default they show while several rows are selected. */
  forceSelection?: boolean
  onSelectedRowsChange?: (rows: GridRow[]) => void
  /** Opens a column's filter from its header. */
  HeaderFilter?: ComponentType<{ column: GridColumn }>
  /** Lines between the rows and between the columns. */
  lines?: { horizontal: boolean; vertical: boolean }
  scrollRef?: Ref<HTMLDivElement>
  className?: string
}

/** The grid behind all tables. */
export function BasicTable(props: BasicTableProps) {
  const { mode, allItemsCount, pending, cardConfig, noRowsRenderer, lockHolder } = props
  const { selectableRows = false, selectableMultiple = true, lines = standardLines, classes = {} } = props
  const [table] = useState(() => props.table ?? createTable())
  const { columns, data = noRecords, arrangement, onArrange } = props
  useTableInputs(table, columns ? { mode, columns, data, ...(onArrange && { arrangement, onArrange }) } : {})
  const state = useTableValue((table) => table.state, table)
  const rows = useTableValue((table) => table.rows, table)
  const columnsById = useTableValue((table) => table.columnsById, table)
  const { visibleColumns } = table
  useSelectionNews(table, props.onSelectedRowsChange)
  const card = (props.cardsView && cardConfig) || undefined
  const isResizing = !!state.resizing

  const list = useRef<VirtualListHandle>(null)
  const { startSelecting, bodyListeners, ...listeners } = useRowEvents(table, list, props)

  const hasBoxes = selectableRows && selectableMultiple
  const hasLocks = !!lockHolder
  const hasNames = visibleColumns.some(({ names }) => names)
  const isOnPaper = state.isPrinting && !card
  const [shownColumns, tooFar] = useMemo(() => {
    const columns = visibleColumns.filter((column) => !column.isGrouped)
    const fitting = isOnPaper ? fitOnPaper(columns, table.listColumns) : columns
    const shown = [
      ...(hasBoxes ? [hasNames ? LIST_SELECTION_COLUMN : SELECTION_COLUMN] : []),
      ...fitting,
      ...(hasLocks ? [LOCK_COLUMN] : []),
    ]
    return [shown, columns.slice(fitting.length)]
  }, [table, visibleColumns, isOnPaper, hasBoxes, hasNames, hasLocks])
  const rowColumns = useKept(shownColumns, isResizing)
  // The space of the lock column is reserved, so that the others keep their places when a colleague opens a record.
  const hasOwnRoom = shownColumns.at(-1)?.sticky === 'right' || !shownColumns.some(({ grows }) => grows)
  const tracks = hasOwnRoom ? shownColumns : [...shownColumns, LOCK_COLUMN]
  const width = tracks.reduce((sum, column) => sum + column.width, 0)
  const rowHeight = Math.round(Number.parseFloat(String(props.rowHeightRem ?? STANDARD_ROW_REM)) * useRemToPx(1))
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null)
  const rootRef = useMemo(() => mergeRefs(setScroller, props.scrollRef), [props.scrollRef])
  useScrollEdges(scroller, width)
  const drawsAll = props.fitContentHeight || props.isVirtual === false
  // All columns are needed while printing or resizing, and where Tab moves between open cells.
  const drawsAllColumns = drawsAll || state.isPrinting || isResizing
  const drawnColumns = useDrawnColumns(scroller, rowColumns, drawsAllColumns)
  // Without rows there is nothing to scroll, and access to the scroller would force a layout.
  useStartAtTop(rows.length > 0 ? scroller : null, state)

  const isCounted = mode !== 'client' && typeof allItemsCount === 'number'
  const count = isCounted ? Math.max(rows.length, allItemsCount) : rows.length
  const showsHeader = !card
  const isEmpty = !!noRowsRenderer && pending === false && !count
  const showsFooter = !card && props.displayFooter && !isEmpty
  const style = {
    '--columns': columnTracks(tracks),
    '--width': card ? '100%' : `${width}px`,
    '--rowHeight': `${rowHeight}px`,
    '--bars': card ? 'var(--bar) 1rem 50% / 60% 10px no-repeat' : skeletonBars(rowColumns, width),
    // The header and the sums must not cover a row that was reached by keyboard.
    scrollPaddingTop: showsHeader ? remToPx(HEADER_REM) + 1 : 0,
    scrollPaddingBottom: showsFooter ? remToPx(FOOTER_REM) + 1 : 0,
  } as CSSProperties

  const selected = Object.keys(state.selectedRowIds).length
  const isChoosing = hasBoxes && (props.forceSelection || state.isTicking || selected > 1)
  useImperativeHandle(
    table.screen,
    () => ({
      focus: () => {
        scroller?.setAttribute('data-keys', '')
        scroller?.focus({ preventScroll: true })
      },
      show: (index) => list.current?.scrollToItem(index),
      get top() {
        return scroller?.scrollTop ?? 0
      },
      set top(top) {
        scroller?.scrollTo({ top })
      },
      get lastRow() {
        return Number(scroller?.querySelector<HTMLElement>('[data-index]:last-child')?.dataset.index ?? 0)
      },
    }),
    [scroller],
  )
  return (
    <TableContext value={table}>
      <div
        ref={rootRef}
        className={`${css.root} ${props.className ?? ''}`}
        role="grid"
        aria-rowcount={count}
        aria-colcount={card ? undefined : shownColumns.length}
        aria-multiselectable={selectableRows && selectableMultiple}
        tabIndex={0}
        {...listeners}
        style={style}
        data-fit={props.fitContentHeight || undefined}
        data-printing={state.isPrinting ? (width > UPRIGHT_PAGE && !card ? 'wide' : 'upright') : undefined}
        data-lines={lines.horizontal || undefined}
        data-columnlines={lines.vertical || undefined}
        data-selected={selected > 0 || (state.groupBy.length > 0 && !!state.currentRow) || undefined}
        data-choosing={isChoosing || undefined}
        data-names={hasNames || undefined}
      >
        {state.isPrinting && props.printHead && (
          <div className={css.caption}>
            {props.printHead}
            {tooFar.length > 0 && (
              <p>{t('LISTS_PAGES.COLUMNS_TOO_FAR', { columns: tooFar.map(({ title }) => title).join(', ') })}</p>
            )}
          </div>
        )}
        {showsHeader && (
          <TableHeader
            table={table}
            columns={shownColumns}
            selected={isChoosing ? table.selectedPart : undefined}
            resizingColumn={state.resizing?.id}
            newColumn={state.newColumn}
            Filter={props.HeaderFilter}
            reordableColumns={props.reordableColumns}
            resizableColumns={props.resizableColumns}
            noHeaderSeperator={props.noHeaderSeperator}
            className={classes.header}
          />
        )}
        {isEmpty ? (
          <div role="row" className={css.nothing}>
            <div role="gridcell">{noRowsRenderer}</div>
          </div>
        ) : (
          <div role="rowgroup" className={css.items} style={{ paddingBottom: props.bottomPadding }} {...bodyListeners}>
            {pending && !count ? (
              <SkeletonRows card={card} />
            ) : (
              <TableBody
                ref={list}
                table={table}
                count={count}
                columns={rowColumns}
                drawnColumns={drawnColumns}
                columnsById={columnsById}
                card={card}
                rowHeight={rowHeight}
                scroller={scroller}
                drawsAll={drawsAll}
                startSelecting={startSelecting}
                onVisibleRows={props.onVisibleRows}
                prepareRowDisplayModifiers={props.prepareRowDisplayModifiers}
                lockHolder={lockHolder}
                classes={classes}
              />
            )}
          </div>
        )}
        {showsFooter && (
          <TableFooter columns={shownColumns} sums={props.footerData ?? null} className={classes.footer} />
        )}
      </div>
    </TableContext>
  )
}

/** Enough rows for any screen height. */
function SkeletonRows({ card }: { card?: ListCard }) {
  const height = useCardHeight(card)
  return Array.from({ length: 40 }, (_, index) => (
    <div key={index} className={css.skeleton} style={card && { height }} />
  ))
}

const noRecords: TableRecord[] = []
/** In pixels. On an upright page, the text of a wider list would be too small to read. */
const UPRIGHT_PAGE = 900
/** In pixels. Columns beyond this width are not printed, because their text would be smaller than 6 points on A4. */
const WIDEST_PAGE = 1800
/** The columns that fit on a page. Names break there, so they do not keep the spare width of a large screen. */
function fitOnPaper(columns: readonly GridColumn[], definitions: readonly Column[]) {
  const { width = Infinity } = definitions.find(({ names }) => names) ?? {}
  let end = 0
  return columns
    .map((column) => (column.names && column.width > width ? { ...column, width, grows: true } : column))
    .filter((column, index) => (end += column.width) <= WIDEST_PAGE || !index)
}
const standardLines = { horizontal: true, vertical: false }
/** 36 pixels at the standard size. */
const STANDARD_ROW_REM = 36 / 14
const HEADER_REM = 2.25

/** Reports the selected rows, also when their records were replaced. */
function useSelectionNews(table: TableInstance, onChange: BasicTableProps['onSelectedRowsChange']) {
  const latest = useLatest(onChange)
  const selected = useTableValue(({ selectedFlatRows }) => selectedFlatRows, table)
  useEffect(() => latest.current?.(selected), [latest, selected])
}

/** Scrolls to the top after a change of sort order, filters, search or grouping. */
function useStartAtTop(scroller: HTMLElement | null, { sortBy, filters, groupBy, searchFilterText }: TableState) {
  const view = useRef<unknown[]>(undefined)
  useLayoutEffect(() => {
    const next = [sortBy, filters, groupBy, searchFilterText]
    if (view.current?.some((part, index) => part !== next[index])) scroller?.scrollTo({ top: 0 })
    view.current = next
  }, [scroller, sortBy, filters, groupBy, searchFilterText])
}

/** Returns the earlier value as long as `isKept` is true. */
function useKept<T>(value: T, isKept: boolean) {
  const [last, setLast] = useState(value)
  if (!isKept && last !== value) setLast(value)
  return isKept ? last : value
}

/** A single background image draws the bars of a row that is not loaded yet. */
function skeletonBars(columns: GridColumn[], whole: number) {
  const share = `(100cqw - ${whole}px) / ${columns.filter(({ grows }) => grows).length}`
  let left = 7
  let spare = ''
  const bars = columns.flatMap((column) => {
    const { width } = column
    const length = Math.round(width * 0.6)
    const start = `calc(${left}px${spare}) 50%`
    left += width
    if (column.grows) spare += ` + clamp(0px, ${share}, ${mostWidth(column) - width}px)`
    return column.id === SELECTION_COLUMN.id ? [] : `var(--bar) ${start} / ${length}px 10px no-repeat`
  })
  return bars.join(', ')
}
