import { type ReactNode, type Ref, useEffect, useMemo, useRef } from 'react'
import { formatNumber } from '../../i18n/numbers.ts'
import { t } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { VirtualList, type VirtualListHandle } from '../../ui/lists/VirtualList.tsx'
import type { GridColumn, ListCard, RowDisplayModifiers, TableRecord } from '../columns.ts'
import { GroupRow } from './GroupRow.tsx'
import css from './grid.module.css'
import { TableCard, useCardHeight } from './TableCard.tsx'
import { TableRow } from './TableRow.tsx'
import type { GridRow, TableInstance } from './types.ts'
import { useDateSections } from './useDateSections.ts'
import type { DrawnColumn } from './useDrawnColumns.ts'

export interface BodyOptions {
  /** Called when the visible rows or their data change, so that the owner can load missing rows. */
  onVisibleRows?: (firstIndex: number, lastIndex: number, rows: GridRow[]) => void
  prepareRowDisplayModifiers?: (record: TableRecord) => RowDisplayModifiers
  /** Returns the user who is editing a record. Without it the grid has no lock column. */
  lockHolder?: (record: TableRecord) => number | undefined
  classes?: { header?: string; row?: string; cell?: string; footer?: string }
}

interface Props extends BodyOptions {
  ref: Ref<VirtualListHandle>
  table: TableInstance
  /** The number of rows, including those that are not loaded yet. */
  count: number
  columns: GridColumn[]
  drawnColumns: DrawnColumn[]
  columnsById: TableInstance['columnsById']
  /** Draws cards instead of table rows. */
  card: ListCard | undefined
  rowHeight: number
  scroller: HTMLElement | null
  drawsAll: boolean
  startSelecting: (rowId: string) => void
}

export function TableBody(props: Props) {
  const { ref, table, count, columnsById, card, rowHeight, scroller, drawsAll, startSelecting, classes = {} } = props
  const { state, rows } = table
  const { selectedRowIds, currentRow, expanded, underPressSelect: isSelecting, isPrinting } = state
  const sections = useDateSections(rows, state, columnsById, card)

  const { onVisibleRows } = props
  const visible = useRef<[first: number, last: number] | undefined>(undefined)
  const onRange = (first: number, last: number) => {
    visible.current = [first, last]
    onVisibleRows?.(first, last, rows)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: a list with a different length may miss other rows
  useEffect(() => {
    if (visible.current) onVisibleRows?.(...visible.current, rows)
  }, [rows, count, onVisibleRows])

  const { visibleColumns } = table
  const lines = useMemo(
    () => (card ? visibleColumns.filter(({ fixed, isGrouped }) => !fixed && !isGrouped) : []),
    [card, visibleColumns],
  )
  const cardHeight = useCardHeight(card, lines.length)
  const recordHeight = card ? cardHeight : rowHeight
  const itemHeight = useMemo(() => {
    if (!sections && !state.groupBy.length) return recordHeight
    const bandHeight = remToPx(SECTION_REM)
    return (index: number) =>
      (rows[index]?.original.isGrouped ? rowHeight : recordHeight) + (sections?.has(index) ? bandHeight : 0)
  }, [recordHeight, sections, state.groupBy, rowHeight, rows])

  const drawRow = (index: number): ReactNode => {
    const row = rows[index]
    if (!row || row.original.skeleton) return <div className={css.skeleton} />
    if (row.original.isGrouped)
      return (
        <GroupRow
          row={row}
          column={columnsById[row.original.meta.groupByID]}
          columns={props.columns}
          isExpanded={!!expanded[row.id]}
          isCurrent={row.id === currentRow}
          onToggle={() => {
            table.toggleRowExpanded(row.id)
            // The click has moved the focus to the button, where the keys of the grid do not work.
            scroller?.focus({ preventScroll: true })
          }}
        />
      )
    const look = {
      row,
      isSelected: !!selectedRowIds[row.id],
      isCurrent: row.id === currentRow,
      prepareRowDisplayModifiers: props.prepareRowDisplayModifiers,
      lockHolder: props.lockHolder,
      className: classes.row,
    }
    if (card)
      return (
        <TableCard
          {...look}
          card={card}
          columnsById={columnsById}
          lines={lines}
          isSelecting={isSelecting}
          onIconClick={startSelecting}
        />
      )
    return <TableRow {...look} columns={props.drawnColumns} cellClassName={classes.cell} />
  }
  const drawItem = (index: number) => (
    <>
      {sections?.has(index) && (
        <div className={css.section} data-section>
          <span>{sections.get(index)}</span>
        </div>
      )}
      {drawRow(index)}
    </>
  )

  if (drawsAll)
    return rows.map((row, index) => (
      <div key={row.id} role="presentation" data-index={index}>
        {drawItem(index)}
      </div>
    ))
  return (
    <>
      <VirtualList
        ref={ref}
        scroller={scroller}
        count={isPrinting ? Math.min(count, MOST_ON_PAPER) : count}
        itemHeight={itemHeight}
        isWhole={isPrinting}
        onRange={onRange}
      >
        {drawItem}
      </VirtualList>
      {isPrinting && <MissingOnPaper rows={rows} count={count} total={table.total} />}
    </>
  )
}

const SECTION_REM = 2
/** The highest number of rows that is printed, about thirty pages. */
export const MOST_ON_PAPER = 1000

/** Tells the user how many records were printed if some rows are missing. `count` is the number of rows, with groups. */
function MissingOnPaper({ rows, count, total }: { rows: GridRow[]; count: number; total: number }) {
  const printed = rows.slice(0, MOST_ON_PAPER).filter((row) => row && !row.original.skeleton)
  if (printed.length === count) return null
  const records = printed.filter(({ original }) => !original.isGrouped).length
  const [part, whole] = [records, total].map((number) => formatNumber(number, { minimum: 0 }))
  return <p className={css.section}>{t('LISTS_PAGES.PRINTED_PART', { part, total: whole })}</p>
}
