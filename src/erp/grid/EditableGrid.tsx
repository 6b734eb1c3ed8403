import {
  type CSSProperties,
  type Dispatch,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type SetStateAction,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import type { TableConfig } from '../../core/settings/catalogue.ts'
import { remToPx, scrollerAround } from '../../lib/dom.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { Column, TableRecord } from '../../tables/columns.ts'
import gridCss from '../../tables/grid/grid.module.css'
import { RELATION_COLUMN, SELECTION_COLUMN } from '../../tables/grid/ownColumns.ts'
import { columnTracks, FOOTER_REM } from '../../tables/grid/sticky.ts'
import { TableHeader } from '../../tables/grid/TableHeader.tsx'
import type { TableInstance } from '../../tables/grid/types.ts'
import { neighbour, selectRow } from '../../tables/grid/useRowEvents.ts'
import { extendsSelection, indexOf as indexOfRow, rowOf, useRowPresses } from '../../tables/grid/useRowPresses.ts'
import { useScrollEdges } from '../../tables/grid/useScrollEdges.ts'
import { TableContext, useTableInputs, useTableValue } from '../../tables/grid/useTable.tsx'
import type { Action } from '../../ui/buttons/actions.ts'
import { openByTyping } from '../../ui/fields/fieldEntry.ts'
import { VirtualList, type VirtualListHandle } from '../../ui/lists/VirtualList.tsx'
import css from './EditableGrid.module.css'
import { canWrite, EditableRow, type Relation, type RowActions, type RowRules } from './EditableRow.tsx'
import { GridFooter } from './GridFooter.tsx'
import { RowMenu } from './RowMenu.tsx'
import { type DropRules, useRowDragging } from './useRowDragging.ts'
import { type Measure, useRowHeights } from './useRowHeights.ts'

/** A row of the grid. The client chooses `key`, which does not change when the server assigns an id. */
export type EditableRecord = TableRecord & { key: string }

/** The open row and the column that gets the focus; without a column the first editable one does. */
export interface OpenCell {
  row: string
  column?: string
}

interface EditableGridProps extends DropRules {
  /** Holds columns and selection; it can outlive the grid. */
  table: TableInstance
  /** Must stay the same array as long as nothing changes. */
  columns: readonly Column[]
  rows: readonly EditableRecord[]
  /** The user's column settings, and how they are stored. */
  arrangement?: TableConfig | null
  onArrange?: (arrangement: TableConfig | null) => void
  rules?: RowRules
  disabled?: boolean
  open: OpenCell | undefined
  /** Also called with undefined when the user leaves a row: the caller then sends the typed values. */
  onOpen: (cell: OpenCell | undefined) => void
  /** Called on every keystroke. */
  onEdit: (row: string, values: Record<string, unknown>) => void
  /** Called when the user presses Tab in the last cell of the last row. */
  onAddRow?: () => void
  /** Opens a new row that begins with a search. Called when the user types while no cell is open. */
  onType?: () => void
  /** For grids in which rows can belong to other rows. */
  relation?: (record: EditableRecord, index: number) => Relation | undefined
  onToggle?: (row: string) => void
  /** Keys of the rows whose values are being calculated. As long as there are any, the footer is busy, too. */
  busy?: ReadonlySet<string>
  /** The server's error for refused values of a row. */
  problemOf?: (row: string) => string | undefined
  /** The menu that a click on the row's handle opens. */
  rowMenu?: (record: EditableRecord) => Action[]
  /** The cells of the footer, by column. */
  footer?: Partial<Record<string, ReactNode>> | false
  /** Shows one line of text in each row. */
  singleLine?: boolean
  /** Lines between rows and between columns. */
  lines?: { horizontal: boolean; vertical: boolean }
  /** The grid grows with its rows, and its surroundings scroll. */
  fitContentHeight?: boolean
  /** Whether the user can move and resize columns. */
  arrangeable?: boolean
  className?: string
}

/**
 * A table that is edited like a spreadsheet. One row is open at a time; Tab moves through its cells and to the next
 * row.
 */
export function EditableGrid(props: EditableGridProps) {
  const { table, columns, rows, open, disabled = false, rules = noRules, busy, footer, arrangeable = true } = props
  const { lines = standardLines, fitContentHeight, singleLine } = props
  useTableInputs(table, {
    mode: 'server',
    columns,
    data: rows,
    rowId: keyOf,
    ...(props.onArrange && { arrangement: props.arrangement, onArrange: props.onArrange }),
  })
  const state = useTableValue((table) => table.state, table)
  const visibleColumns = useTableValue((table) => table.visibleColumns, table)
  const selectedRows = useTableValue((table) => table.selectedFlatRows, table)
  const hasParts = !!props.relation
  const shown = useMemo(
    () => [SELECTION_COLUMN, ...(hasParts ? [RELATION_COLUMN] : []), ...visibleColumns],
    [visibleColumns, hasParts],
  )
  const width = shown.reduce((sum, column) => sum + column.width, fitContentHeight ? 0 : remToPx(0.5))

  const [root, setRoot] = useState<HTMLDivElement | null>(null)
  const scroller = useMemo(() => (fitContentHeight ? scrollerAround(root) : root), [root, fitContentHeight])
  useScrollEdges(root, width)
  const canMove = !disabled && !!props.onMove
  const { mark, dragged, takesRecord, grasp, ref: dropRef } = useRowDragging(table, { ...props, disabled })
  const [menu, setMenu] = useState<{ anchor: HTMLElement; row: string }>()

  const [heights, setHeights] = useState<Record<string, number>>({})
  const latest = useLatest({ ...props, rules, root })
  const actions = useRowActions(latest, { openMenu: setMenu, grasp, setHeights })

  /** The user has clicked a cell that cannot be edited. What they type there is not a search for a new row. */
  const isAtFixedCell = useRef(false)
  const isWriting = !!open
  useEffect(() => {
    // Moves the focus to the grid when the focused input disappears; otherwise keys would no longer reach the grid.
    if (!isWriting) return
    return () => {
      isAtFixedCell.current = false
      if (document.activeElement === document.body) root?.focus({ preventScroll: true })
    }
  }, [isWriting, root])

  const presses = useRowPresses({
    onClick: (event, index, pressed) => {
      const row = table.rows[index]
      if (!row) return
      selectRow(table, event, row, { multiple: true, ctrlOnly: true })
      if (disabled || event.ctrlKey || event.metaKey || event.shiftKey) return
      const cell = pressed.closest<HTMLElement>('[data-column]')
      const id = cell?.dataset.column
      const column = id && table.columnsById[id]
      isAtFixedCell.current = !column || !canWrite(rules, row.original, column)
      // In a high row, the user can also click beside the input, which does not fill its cell.
      if (row.id === open?.row) return cell?.querySelector<HTMLElement>('input, textarea')?.focus()
      if (!column || isAtFixedCell.current) return
      flushSync(() => props.onOpen({ row: row.id, column: id }))
      if (column.editor === 'text') placeCaret(event)
    },
    onLongPress: (index) => table.toggleRowSelected(table.rows[index]!.id),
  })
  /** A picker opens without a click on its row. The row must be selected, because buttons outside act on the selection. */
  const selectRowOfPicker = (event: MouseEvent) => {
    const picker = (event.target as Element).closest('[data-column] button')
    const row = picker && !extendsSelection(event) && rowOf(picker)
    if (row) table.setSelectedRows([table.rows[indexOfRow(row)]!.id])
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget) return
    const selected = selectedRows[0]
    if (event.key === 'Enter' && selected && !disabled) {
      event.preventDefault()
      props.onOpen({ row: selected.id })
    }
    if (!disabled && props.onType && !isAtFixedCell.current) openByTyping(event, props.onType)
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const next = step && neighbour(table.rows, selected, step)
    if (next === undefined || !step) return
    event.preventDefault()
    table.setSelectedRows([table.rows[next]!.id])
  }

  const isChoosing = selectedRows.length > 1
  const indexOf = (row: string | undefined) => (row ? rows.findIndex(({ key }) => key === row) : -1)
  const openIndex = indexOf(open?.row)
  const drawRow = (index: number, measure: Measure) => {
    const row = table.rows[index]
    if (!row) return null
    const isOpen = index === openIndex && !disabled
    return (
      <EditableRow
        measure={measure}
        row={row}
        columns={shown}
        rules={rules}
        actions={actions}
        relation={props.relation?.(rows[index]!, index)}
        isSelected={!!state.selectedRowIds[row.id]}
        isChoosing={isChoosing}
        isOpen={isOpen}
        focus={isOpen ? open?.column : undefined}
        isBusy={!!busy?.has(row.id)}
        canMove={canMove}
        problem={props.problemOf?.(row.id)}
        height={singleLine ? undefined : heights[row.id]}
        isDragged={dragged === row.id}
        hasMenu={menu?.row === row.id}
        dropSide={mark?.row === row.id ? mark.side : undefined}
      />
    )
  }
  const menuRow = menu && rows.find(({ key }) => key === menu.row)
  const sticky = shown.reduce((sum, column) => sum + (column.sticky === 'left' ? column.width : 0), 0)
  return (
    <TableContext value={table}>
      <div
        ref={setRoot}
        className={`${gridCss.root} ${css.root} ${props.className ?? ''}`}
        role="grid"
        aria-rowcount={rows.length}
        aria-multiselectable
        tabIndex={0}
        onKeyDown={onKeyDown}
        data-fit={fitContentHeight || undefined}
        data-lines={lines.horizontal || undefined}
        data-columnlines={lines.vertical || undefined}
        data-selected={selectedRows.length > 0 || undefined}
        data-choosing={isChoosing || undefined}
        data-single={singleLine || undefined}
        data-target={takesRecord || undefined}
        style={
          {
            '--columns': columnTracks(shown),
            '--width': `${width}px`,
            // The sticky header, footer and columns must not cover the focused cell.
            scrollPadding: `${remToPx(BAR_REM) + 1}px 0 ${footer ? remToPx(FOOTER_REM) + 1 : 0}px ${sticky}px`,
          } as CSSProperties
        }
      >
        <TableHeader
          table={table}
          columns={shown}
          selected={isChoosing ? table.selectedPart : undefined}
          resizingColumn={state.resizing?.id}
          newColumn={state.newColumn}
          reordableColumns={arrangeable}
          resizableColumns={arrangeable}
        />
        <div
          ref={dropRef}
          role="rowgroup"
          className={`${gridCss.items} ${css.items}`}
          {...presses}
          onClick={selectRowOfPicker}
        >
          <Rows
            rows={rows}
            scroller={scroller}
            written={openIndex}
            chosen={isChoosing ? -1 : indexOf(selectedRows[0]?.id)}
            refused={rows.findIndex(({ key }) => props.problemOf?.(key))}
          >
            {drawRow}
          </Rows>
        </div>
        {footer && <GridFooter columns={shown} cells={footer} isBusy={!!busy?.size} />}
        {menuRow && (
          <RowMenu anchor={menu.anchor} actions={props.rowMenu?.(menuRow) ?? []} onClose={() => setMenu(undefined)} />
        )}
      </div>
    </TableContext>
  )
}

/** Places the caret of a text that a click has just opened where the user has clicked. */
function placeCaret({ clientX, clientY }: MouseEvent) {
  const caret = document.caretPositionFromPoint?.(clientX, clientY)
  const field = caret?.offsetNode
  if (field instanceof HTMLTextAreaElement) field.setSelectionRange(caret!.offset, caret!.offset)
}

const noRules: RowRules = {}
const standardLines = { horizontal: true, vertical: false }
const keyOf = (record: TableRecord) => String(record.key)
const BAR_REM = 2.5
/** The height of a row with one line, including its border, in px. */
const ONE_LINE = 36

interface RowsProps {
  rows: readonly EditableRecord[]
  scroller: HTMLElement | null
  /** The index of the open row, of the only selected row, and of the first with a problem; -1 for none. */
  written: number
  chosen: number
  refused: number
  children: (index: number, measure: Measure) => ReactNode
}

/** Draws the visible rows. It keeps their heights, so that a new height does not redraw the grid. */
function Rows({ rows, scroller, written, chosen, refused, children: drawRow }: RowsProps) {
  const list = useRef<VirtualListHandle>(null)
  const { measure, heightOf } = useRowHeights(ONE_LINE)
  const keyAt = useCallback((index: number) => rows[index]!.key, [rows])
  const itemHeight = useCallback((index: number) => heightOf(keyAt(index)), [heightOf, keyAt])
  const drawItem = useCallback((index: number) => drawRow(index, measure), [drawRow, measure])
  // Scrolls again when the height changes, because the text of the row can arrive later.
  const height = written < 0 ? 0 : itemHeight(written)
  useEffect(() => {
    if (chosen >= 0) list.current?.scrollToItem(chosen)
  }, [chosen, height])
  // A save that fails scrolls to the first problem, so its row must exist.
  const pinned = written < 0 ? refused : written
  return (
    <VirtualList
      ref={list}
      scroller={scroller}
      pinned={pinned < 0 ? undefined : pinned}
      count={rows.length}
      itemHeight={itemHeight}
      keyOf={keyAt}
      onRange={ignore}
    >
      {drawItem}
    </VirtualList>
  )
}
const ignore = () => {}

type Latest = { readonly current: EditableGridProps & { root: HTMLElement | null; rules: RowRules } }

/** The callbacks of the rows. They never change, so a row is only redrawn when its data change. */
function useRowActions(
  latest: Latest,
  {
    openMenu,
    grasp,
    setHeights,
  }: {
    openMenu: (place: { anchor: HTMLElement; row: string }) => void
    grasp: RowActions['grasp']
    setHeights: Dispatch<SetStateAction<Record<string, number>>>
  },
) {
  const pressed = useRef<Event>(undefined)
  useEffect(() => {
    // A press outside of the open row closes it. Popovers that the row has opened count as inside.
    const press = (event: Event) => {
      if (latest.current.open && event !== pressed.current) latest.current.onOpen(undefined)
    }
    document.addEventListener('mousedown', press)
    return () => document.removeEventListener('mousedown', press)
  }, [latest])
  return useMemo<RowActions>(() => {
    return {
      grasp,
      resize: (row, height) => setHeights((heights) => ({ ...heights, [row]: height })),
      edit: (row, column, value) => latest.current.onEdit(row, { [column]: value }),
      leave: () => latest.current.onOpen(undefined),
      press: (event) => {
        pressed.current = event
      },
      toggle: (row) => latest.current.onToggle?.(row),
      openMenu: (row, event: MouseEvent<HTMLElement>) => openMenu({ anchor: event.currentTarget, row }),
      tab: (row, event) => {
        const { table, rules, root, onOpen, onAddRow } = latest.current
        // Ignores Tab in popovers that the row has opened.
        if (!event.currentTarget.contains(event.target as Node)) return
        const step = event.shiftKey ? -1 : 1
        const editors = [...event.currentTarget.closest('[role=row]')!.querySelectorAll<HTMLElement>(EDITORS)]
        // Within the row the browser moves the focus itself.
        if (editors[editors.indexOf(document.activeElement as HTMLElement) + step]) return
        const { rows, visibleColumns } = table
        const open = (index: number) => {
          const next = rows[index]
          if (!next) return false
          const columns = visibleColumns.filter((column) => canWrite(rules, next.original, column))
          const column = columns.at(step < 0 ? -1 : 0)
          if (!column) return open(index + step)
          table.setSelectedRows([next.id])
          onOpen({ row: next.id, column: column.id })
          return true
        }
        if (!open(rows.findIndex(({ id }) => id === row) + step)) {
          if (step < 0 || !onAddRow) return
          onAddRow()
        }
        event.preventDefault()
        if (step > 0) root?.scrollTo({ left: 0 })
      },
    }
  }, [latest, openMenu, grasp, setHeights])
}

const EDITORS = 'input:enabled:not([hidden]), textarea:enabled, button:enabled:not([tabindex="-1"])'
