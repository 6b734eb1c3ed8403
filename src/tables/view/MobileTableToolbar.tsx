import { useT } from '../../i18n/texts.ts'
import { namedActions } from '../../ui/buttons/actions.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { useTableValue } from '../grid/useTable.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { hasQuickSearch, TableSearchField } from './TableSearchField.tsx'
import type { ToolbarProps } from './TableToolbar.tsx'
import css from './toolbar.module.css'
import { useListActions } from './useListActions.ts'
import { useViewActions } from './useViewActions.ts'

export function MobileTableToolbar(props: ToolbarProps) {
  const { actions, open } = props
  const t = useT()
  const { items } = useListActions(actions)
  const { group, columns, layout, createWidget, print, settings, sortColumn, sortOrder } = useViewActions(props)
  const chips = useFilterChips()
  const recordActions = namedActions(items, ['remove', 'edit'], t)
  return (
    <div className={css.phone}>
      <div className={css.line}>
        {useTableValue(hasQuickSearch) ? <TableSearchField fieldStyle="fill" /> : <i />}
        <IconButtonWithTooltip
          icon={<columns.IconComponent size={20} />}
          tooltip={columns.title}
          size="large"
          onClick={(event) => open('columns', event.currentTarget)}
        />
        <ToolbarMenu
          size="large"
          sections={[[group, columns, layout, createWidget, print, settings], [sortColumn, sortOrder], recordActions]}
        />
      </div>
      {chips && (
        <div className={css.line}>
          <div className={css.chips}>
            <FilterChips chips={chips} />
          </div>
          <ActionIconButton action="filter" size="large" onClick={() => open('filter')} />
        </div>
      )}
    </div>
  )
}
