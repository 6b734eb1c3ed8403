import { ChevronRight } from 'lucide-react'
import { use, useMemo } from 'react'
import { findText, type TextKey, useT } from '../../i18n/texts.ts'
import { Checkbox, Radio } from '../../ui/Checkbox.tsx'
import { NavigationPopover } from '../../ui/stack/NavigationPopover.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { useColumnVisibilityContext } from '../grid/columnVisibility.tsx'
import type { GridColumn } from '../grid/types.ts'
import { EXPAND_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, SELECTION_COLUMN_ID } from '../schema.ts'
import css from './ColumnsPopover.module.css'
import { VisibleColumnsContext } from './contexts.tsx'

interface Mode {
  title: TextKey
  reset: TextKey
  offers: (column: GridColumn) => boolean
  isChosen: (column: GridColumn) => boolean
}

const isOwn = ({ id }: GridColumn) => ![SELECTION_COLUMN_ID, OBJECT_LOCK_COLUMN_ID, EXPAND_COLUMN_ID].includes(id)

/** What columns can be chosen for. */
const modes = {
  columnsGrouping: {
    title: 'INPUTS.GROUPING',
    reset: 'LISTS_PAGES.DELETE_GROUPING',
    offers: (column) => isOwn(column) && !column.sticky && !column.disableColumnVisibility && column.canGroupBy,
    isChosen: (column) => column.isGrouped,
  },
  columnsVisibility: {
    title: 'MASK.COLUMNS',
    reset: 'LISTS_PAGES.RESET_COLUMNS',
    offers: (column) => isOwn(column) && !column.disableColumnVisibility,
    isChosen: (column) => column.isVisible,
  },
  sortColumn: {
    title: 'COMMON.SORT',
    reset: 'LISTS_PAGES.DELETE_GROUPING',
    offers: (column) => isOwn(column) && column.canSort,
    isChosen: (column) => !!column.sorted,
  },
} satisfies Record<string, Mode>
export type ColumnsPopoverMode = keyof typeof modes

interface Props {
  type: ColumnsPopoverMode
  anchorEl: HTMLElement | null
  onClose: () => void
  title?: string
  onResetColumns?: () => void
}

/** Lets the columns of `VisibleColumnsContext` be shown, grouped or sorted by, in the groups that the list gave them. */
export function ColumnsPopover({ type, anchorEl, onClose, title, onResetColumns }: Props) {
  const t = useT()
  const heading = title ?? t(modes[type].title)
  const initialView = useMemo(
    () => ({ title: heading, view: <ColumnChoice type={type} path={[]} onReset={onResetColumns} /> }),
    [type, heading, onResetColumns],
  )
  return (
    <NavigationPopover
      open={!!anchorEl}
      anchorEl={anchorEl}
      onClose={onClose}
      initialView={initialView}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
    />
  )
}

const INDIVIDUAL = 'MASK.INDIVIDUAL'
const byText = (text: (item: string) => string) => (a: string, b: string) => (text(a) < text(b) ? -1 : 1)

function ColumnChoice({ type, path, onReset }: { type: ColumnsPopoverMode; path: string[]; onReset?: () => void }) {
  const t = useT()
  const { go } = useHistoryStack()
  const visibility = useColumnVisibilityContext()
  const { offers, isChosen, reset }: Mode = modes[type]
  const columns = use(VisibleColumnsContext).filter(offers)

  const here = path.join('.')
  const isHere = ({ filterSubgroupPath = [] }: GridColumn) => filterSubgroupPath.join('.') === here
  const leaves = columns
    .filter(isHere)
    .sort(
      here === INDIVIDUAL ? (a, b) => (a.order ?? 0) - (b.order ?? 0) : (a, b) => (titleOf(a) < titleOf(b) ? -1 : 1),
    )
  const below = columns.flatMap(({ filterSubgroupPath = [] }) =>
    filterSubgroupPath.length === path.length + 1 && filterSubgroupPath.slice(0, -1).join('.') === here
      ? filterSubgroupPath.at(-1)!
      : [],
  )
  const nameOf = (key: string) => findText(key) ?? key
  const groups = [...new Set(below)].sort(byText((key) => (key === INDIVIDUAL ? '\uffff' : nameOf(key))))

  const choose = (column: GridColumn) => {
    if (type === 'columnsGrouping') column.toggleGroupBy()
    else if (type === 'sortColumn') column.toggleSortBy()
    else visibility?.toggleColumnVisibility(column.id)
  }
  const Mark = type === 'sortColumn' ? Radio : Checkbox
  return (
    <div className={css.list}>
      {leaves.map((column) => (
        <label key={column.id} className={css.entry}>
          <Mark
            checked={isChosen(column)}
            disabled={visibility?.disabledColumns.includes(column.id)}
            onChange={() => choose(column)}
          />
          <span className={css.name}>{titleOf(column)}</span>
        </label>
      ))}
      {leaves.length > 0 && groups.length > 0 && <hr className={css.rule} />}
      {groups.map((key) => (
        <button
          key={key}
          type="button"
          className={css.entry}
          onClick={() => void go({ title: nameOf(key), view: <ColumnChoice type={type} path={[...path, key]} /> })}
        >
          <span className={css.name}>{nameOf(key)}</span>
          <ChevronRight size={16} />
        </button>
      ))}
      {onReset && (
        <>
          <hr className={css.rule} />
          <button type="button" className={css.entry} data-action="" onClick={onReset}>
            {t(reset)}
          </button>
        </>
      )}
    </div>
  )
}

const titleOf = ({ Header, id }: GridColumn) => (typeof Header === 'string' && Header ? Header : id)
