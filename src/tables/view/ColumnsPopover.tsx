import { ChevronRight } from 'lucide-react'
import { useMemo } from 'react'
import { findText, type TextKey, useT } from '../../i18n/texts.ts'
import { Checkbox, Radio } from '../../ui/fields/Checkbox.tsx'
import { NavigationPopover } from '../../ui/stack/NavigationPopover.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import type { GridColumn } from '../columns.ts'
import type { TableInstance } from '../grid/types.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import css from './ColumnsPopover.module.css'

interface Mode {
  title: TextKey
  offers: (column: GridColumn) => boolean
  isChosen: (column: GridColumn) => boolean
  choose: (column: GridColumn, table: TableInstance) => void
  /** Resets the choice. Only offered if there is something to reset. */
  reset?: { label: TextKey; isOffered: (table: TableInstance) => boolean; run: (table: TableInstance) => void }
}

/** The purposes for which the user chooses columns. */
const modes = {
  columnsGrouping: {
    title: 'INPUTS.GROUPING',
    offers: (column) => !column.sticky && !column.fixed && column.canGroupBy,
    isChosen: (column) => column.isGrouped,
    choose: (column) => column.toggleGroupBy(),
    reset: {
      label: 'LISTS_PAGES.DELETE_GROUPING',
      isOffered: ({ state }) => state.groupBy.length > 0,
      run: (table) => table.setGroupBy([]),
    },
  },
  columnsVisibility: {
    title: 'MASK.COLUMNS',
    offers: (column) => !column.fixed,
    isChosen: (column) => column.isVisible,
    choose: (column, table) => table.toggleHideColumn(column.id),
  },
  sortColumn: {
    title: 'COMMON.SORT',
    offers: (column) => column.canSort,
    isChosen: (column) => !!column.sorted,
    choose: (column) => column.toggleSortBy(),
  },
} satisfies Record<string, Mode>
type ColumnsPopoverMode = keyof typeof modes

interface Props {
  type: ColumnsPopoverMode
  anchorEl: HTMLElement | null
  onClose: () => void
  /** The columns are lines on cards. */
  isRows?: boolean
  onResetColumns?: () => void
}

/** Lets the user choose columns to show, group by or sort by, in the column groups of the list. */
export function ColumnsPopover({ type, anchorEl, onClose, isRows, onResetColumns }: Props) {
  const t = useT()
  const heading = t(isRows ? 'MASK.ROWS' : modes[type].title)
  const initialView = useMemo(
    () => ({ title: heading, view: <ColumnChoice type={type} isRows={isRows} onReset={onResetColumns} /> }),
    [type, heading, isRows, onResetColumns],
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
const collator = new Intl.Collator('de', { numeric: true })

interface ChoiceProps extends Pick<Props, 'type' | 'isRows'> {
  group?: string
  onReset?: () => void
}

function ColumnChoice({ type, isRows, group, onReset }: ChoiceProps) {
  const t = useT()
  const { go } = useHistoryStack()
  const table = useTable()
  const { offers, isChosen, choose, reset }: Mode = modes[type]
  const columns = useTableValue((table) => table.columns).filter(offers)
  const nameOf = (key: string) => findText(key) ?? key
  // Custom fields come last, ordered by their number.
  const order = ({ id, title }: GridColumn) => (group === INDIVIDUAL ? id : title)
  const leaves = columns.filter((column) => column.group === group).sort((a, b) => collator.compare(order(a), order(b)))
  const groups = group ? [] : [...new Set(columns.flatMap((column) => column.group ?? []))]
  groups.sort((a, b) => Number(a === INDIVIDUAL) - Number(b === INDIVIDUAL) || collator.compare(nameOf(a), nameOf(b)))
  const Mark = type === 'sortColumn' ? Radio : Checkbox
  const takeBack = onReset
    ? { label: t(isRows ? 'LISTS_PAGES.RESET_ROWS' : 'LISTS_PAGES.RESET_COLUMNS'), run: onReset }
    : reset?.isOffered(table) && { label: t(reset.label), run: () => reset.run(table) }
  return (
    <div className={css.choice}>
      <div className={css.list}>
        {leaves.map((column) => (
          <label key={column.id} className={css.entry}>
            <Mark checked={isChosen(column)} onChange={() => choose(column, table)} />
            <span className={css.name}>{column.title || column.id}</span>
          </label>
        ))}
        {leaves.length > 0 && groups.length > 0 && <hr className={css.rule} />}
        {groups.map((key) => (
          <button
            key={key}
            type="button"
            className={css.entry}
            onClick={() => void go({ title: nameOf(key), view: <ColumnChoice type={type} group={key} /> })}
          >
            <span className={css.name}>{nameOf(key)}</span>
            <ChevronRight size={16} />
          </button>
        ))}
      </div>
      {!group && takeBack && (
        <div className={css.foot}>
          <button type="button" className={css.entry} data-action="" onClick={takeBack.run}>
            {takeBack.label}
          </button>
        </div>
      )}
    </div>
  )
}
