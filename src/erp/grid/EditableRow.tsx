import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type PointerEvent,
  type ReactNode,
  useCallback,
  useState,
} from 'react'
import { useT } from '../../i18n/texts.ts'
import { isPressed, remToPx } from '../../lib/dom.ts'
import type { GridColumn, TableRecord } from '../../tables/columns.ts'
import { cellOf, NumberCell } from '../../tables/grid/cells.tsx'
import gridCss from '../../tables/grid/grid.module.css'
import { RELATION_COLUMN, SELECTION_COLUMN } from '../../tables/grid/ownColumns.ts'
import { readCell } from '../../tables/grid/rows.ts'
import { SelectionBox } from '../../tables/grid/SelectionBox.tsx'
import { stickyProps } from '../../tables/grid/sticky.ts'
import { alignmentOf } from '../../tables/grid/table.ts'
import type { GridRow } from '../../tables/grid/types.ts'
import { CrashBoundary } from '../../ui/crash/CrashBoundary.tsx'
import { useOpenEntry } from '../../ui/fields/openEntry.ts'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import { EditableCell } from './EditableCell.tsx'
import css from './EditableGrid.module.css'
import { Unreadable } from './unreadable.ts'
import type { Measure } from './useRowHeights.ts'

/** How rows differ from one another. The object must only change when its answers do. */
export interface RowRules {
  /** Only asked for columns that have an editor. */
  canEdit?: (record: TableRecord, column: string) => boolean
  className?: (record: TableRecord) => string | undefined
  /** Replaces value and editor in the cells of special rows. */
  content?: (record: TableRecord, column: string, isOpen: boolean) => ReactNode
}

/** How a row relates to others: it has parts (collapsed or expanded), or is a part itself. */
export type Relation = 'closed' | 'open' | 'part' | 'lastPart'

export interface RowActions {
  /** Called on pointer down, before a drag can start. */
  grasp: (row: string, handle: HTMLElement) => void
  resize: (row: string, height: number) => void
  edit: (row: string, column: string, value: unknown) => void
  leave: () => void
  /** Moves to the next cell, which can be in another row. */
  tab: (row: string, event: KeyboardEvent<Element>) => void
  press: (event: Event) => void
  toggle: (row: string) => void
  openMenu: (row: string, event: MouseEvent<HTMLElement>) => void
}

interface Props {
  measure: Measure
  row: GridRow
  columns: GridColumn[]
  rules: RowRules
  actions: RowActions
  relation: Relation | undefined
  isSelected: boolean
  /** Several rows are selected, so checkboxes replace the handles. */
  isChoosing: boolean
  isOpen: boolean
  focus: string | undefined
  isBusy: boolean
  canMove: boolean
  /** In px, if the user has resized the row. */
  height: number | undefined
  isDragged: boolean
  hasMenu: boolean
  /** The server's error for refused values. */
  problem: string | undefined
  dropSide: 'before' | 'after' | undefined
}

export const canWrite = (rules: RowRules, record: TableRecord, { id, editor, EditableCell }: GridColumn) =>
  !!(editor || EditableCell) && (rules.canEdit?.(record, id) ?? true)

export const EditableRow = memo(function EditableRow(props: Props) {
  const { row, columns, rules, actions, relation, isSelected, isOpen, focus, isBusy } = props
  const record = row.original
  const { measure, height } = props
  const ref = useCallback(
    (element: HTMLElement | null) => (element ? measure(row.id, element) : undefined),
    [measure, row.id],
  )
  // The cell that the user is in stays open: a rule can change while they type, as when the article is found.
  const [entered, setEntered] = useState<string>()
  if (entered && !isOpen) setEntered(undefined)
  const first = columns.find((column) => isOpen && canWrite(rules, record, column))?.id
  return (
    <div
      ref={ref}
      role="row"
      aria-selected={isSelected}
      className={`${gridCss.row} ${css.row} ${rules.className?.(record) ?? ''}`}
      data-open={isOpen || undefined}
      data-relation={relation}
      data-problem={!!props.problem || undefined}
      data-drop={props.dropSide}
      data-dragged={props.isDragged || undefined}
      style={
        height
          ? ({ [isOpen ? 'minHeight' : 'height']: height, '--lines': linesIn(height) } as CSSProperties)
          : undefined
      }
      {...(isOpen && {
        onMouseDown: (event) => actions.press(event.nativeEvent),
        onFocus: ({ target, relatedTarget }) => {
          const cell = target.closest<HTMLElement>('[data-column]')
          setEntered(target.matches('input, textarea') ? cell?.dataset.column : undefined)
          // Firefox does not scroll to a field of which it already shows a part. When the user returns to the window, the
          // list stays where it is.
          if (cell && relatedTarget && !isPressed(cell)) target.scrollIntoView({ block: 'nearest', inline: 'nearest' })
        },
        onKeyDown: (event) => {
          if (event.key === 'Tab') actions.tab(row.id, event)
          if (event.key !== 'Escape') return
          // Escape closes the row without undoing changes. It must not also close the dialog around the grid.
          event.stopPropagation()
          actions.leave()
        },
      })}
    >
      {columns.map((column, index) => {
        const sticky = stickyProps(columns, index)
        if (column === SELECTION_COLUMN)
          return props.isChoosing ? (
            <SelectionBox key={column.id} isSelected={isSelected} sticky={sticky} />
          ) : (
            <div key={column.id} role="gridcell" className={css.lead} data-lead {...sticky}>
              {props.canMove && <Handle row={row.id} actions={actions} hasMenu={props.hasMenu} />}
            </div>
          )
        if (column === RELATION_COLUMN)
          return (
            <div key={column.id} role="gridcell" className={css.lead} data-lead {...sticky}>
              {(relation === 'closed' || relation === 'open') && (
                <Toggle isOpen={relation === 'open'} onClick={() => actions.toggle(row.id)} />
              )}
            </div>
          )
        const value = readCell(column, record)
        const own = rules.content?.(record, column.id, isOpen)
        const Cell = column.cellType === 'Number' ? NumberCell : column.cellType !== 'Text' && cellOf(column)
        const Editor = column.EditableCell ?? EditableCell
        return (
          <div
            key={column.id}
            role="gridcell"
            className={`${gridCss.cell} ${css.cell}`}
            {...sticky}
            data-column={column.id}
            data-align={alignmentOf(column)}
            data-busy={(isBusy && column.calculated) || undefined}
          >
            {/* Around all of them: the picker of a closed row stays open when the row opens. */}
            <CrashBoundary place={record} fallback="–">
              {own !== undefined ? (
                own
              ) : isOpen && (canWrite(rules, record, column) || column.id === entered) ? (
                <Editor
                  value={value}
                  row={row}
                  column={column}
                  autoFocus={column.id === (focus ?? first)}
                  onEdit={(next: unknown) => actions.edit(row.id, column.id, next)}
                  onExit={actions.leave}
                  onNext={(event: KeyboardEvent) => actions.tab(row.id, event)}
                />
              ) : value instanceof Unreadable ? (
                <span className={css.unreadable}>{value.text}</span>
              ) : Cell ? (
                <Cell value={value} row={row} column={column} isOpen={isOpen} />
              ) : (
                value != null && value !== '' && <span className={css.text}>{String(value)}</span>
              )}
              {value instanceof Unreadable && <UnreadText label={column.title} text={value.text} />}
            </CrashBoundary>
          </div>
        )
      })}
      {props.problem && (
        <div role="gridcell" className={css.problem}>
          <span role="alert">{props.problem}</span>
        </div>
      )}
      <i
        className={css.bottom}
        onPointerDown={(event) => drawHeight(event, (height) => actions.resize(row.id, height))}
      />
    </div>
  )
})

/** The form is not saved with a text that is no value. */
function UnreadText({ label, text }: { label?: string; text: string }) {
  useOpenEntry({ label }, text, { mistake: useT()('ERROR.INVALID_VALUE') })
  return null
}

/** The number of lines that fit into a height in px, less the padding. */
const linesIn = (height: number) => Math.max(1, Math.floor((height - 15) / remToPx(1.5)))
const LEAST_HEIGHT = 36

/** Resizes the row while the user drags its lower edge. */
function drawHeight(press: PointerEvent<HTMLElement>, onDraw: (height: number) => void) {
  if (press.button) return
  press.preventDefault()
  const { currentTarget: handle, clientY } = press
  const start = handle.parentElement!.offsetHeight
  const follow = (event: globalThis.PointerEvent) => onDraw(Math.max(LEAST_HEIGHT, start + event.clientY - clientY))
  handle.setPointerCapture(press.pointerId)
  handle.addEventListener('pointermove', follow)
  handle.addEventListener('lostpointercapture', () => handle.removeEventListener('pointermove', follow), { once: true })
}

/** Dragging the handle moves the row, a click opens its menu. */
function Handle({ row, actions, hasMenu }: { row: string; actions: RowActions; hasMenu: boolean }) {
  const t = useT()
  return (
    <button
      type="button"
      tabIndex={-1}
      className={css.handle}
      aria-label={t('MASK.OPTIONS')}
      aria-haspopup="menu"
      aria-expanded={hasMenu}
      onPointerDown={(event) => actions.grasp(row, event.currentTarget)}
      onClick={(event) => actions.openMenu(row, event)}
    />
  )
}

function Toggle({ isOpen, onClick }: { isOpen: boolean; onClick: () => void }) {
  const t = useT()
  return (
    <button
      type="button"
      tabIndex={-1}
      className={css.toggle}
      aria-expanded={isOpen}
      aria-label={t('COMMON.SHOW_MORE')}
      onClick={onClick}
    >
      <ChevronDownIcon size={16} />
    </button>
  )
}
