import { ListFilter } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { useTable } from '../grid/stateBag.tsx'
import { menuEntries } from './ActionBar.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { hasQuickSearch, TableSearchField } from './TableSearchField.tsx'
import type { ToolbarProps } from './TableToolbar.tsx'
import { ToolbarMenu } from './ToolbarMenu.tsx'
import css from './toolbar.module.css'
import { useListActions } from './useListActions.ts'
import { useViewEntries } from './useViewEntries.ts'

export function MobileTableToolbar(props: ToolbarProps) {
  const { actions, open } = props
  const t = useT()
  const table = useTable()
  const { items } = useListActions(actions)
  const { group, columns, layout, createWidget, print, settings, sortColumn, sortOrder } = useViewEntries(props)
  const chips = useFilterChips()
  const recordEntries = menuEntries(items, ['export', 'remove', 'edit', 'openPaymentMask'], t)
  return (
    <div className={css.phone}>
      <div className={css.line}>
        {hasQuickSearch(table) ? <TableSearchField fieldStyle="fill" /> : <i />}
        <IconButtonWithTooltip
          icon={<columns.Icon size={20} />}
          tooltip={columns.label}
          size="large"
          onClick={(event) => columns.opensAt(event.currentTarget)}
        />
        <ToolbarMenu
          size="large"
          sections={[[group, columns, layout, createWidget, print, settings], [sortColumn, sortOrder], recordEntries]}
        />
      </div>
      {chips && (
        <div className={css.line}>
          <div className={css.chips}>
            <FilterChips chips={chips} />
          </div>
          <IconButtonWithTooltip
            icon={<ListFilter size={20} />}
            tooltip={t('COMMON.FILTER')}
            size="large"
            onClick={() => open('filter')}
          />
        </div>
      )}
    </div>
  )
}
