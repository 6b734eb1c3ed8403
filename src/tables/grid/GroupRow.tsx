import { formatNumber } from '../../i18n/numbers.ts'
import { ChevronDownIcon } from '../../ui/icons.tsx'
import css from './grid.module.css'
import type { GridColumn, GridRow } from './types.ts'

interface Props {
  row: GridRow
  column: GridColumn | undefined
  isExpanded: boolean
  onToggle: () => void
}

/** The head of a group: its column, its value, how many records it holds. */
export function GroupRow({ row, column, isExpanded, onToggle }: Props) {
  const { groupByLabel, groupByTotalCount } = row.original.meta
  return (
    <div role="row" className={css.group}>
      <button
        type="button"
        className={css.groupTitle}
        style={{ marginLeft: row.depth * 40 }}
        aria-expanded={isExpanded}
        onClick={onToggle}
      >
        <ChevronDownIcon size={16} />
        <span className={css.title}>
          {column?.Header}: {groupByLabel}
        </span>
        <span className={css.count}>({formatNumber(groupByTotalCount, { maximum: 0 })})</span>
      </button>
    </div>
  )
}
