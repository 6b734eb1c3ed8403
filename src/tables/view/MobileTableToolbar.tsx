import { ListFilter } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { AddIcon, CloseIcon } from '../../ui/icons.tsx'
import { useTable } from '../grid/stateBag.tsx'
import { menuEntries } from './ActionBar.tsx'
import { FloatingActionButtons, useCustomActions } from './customActions.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { FloatingButton } from './FloatingButton.tsx'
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
  const { items, ids, records } = useListActions(actions)
  const { group, columns, layout, createWidget, print, settings, sortColumn, sortOrder } = useViewEntries(props)
  const chips = useFilterChips()
  const custom = useCustomActions({
    custom: actions.custom,
    selectedRowsIdsList: ids,
    selectedRowsData: records,
    section: 'mobile',
  })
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
      <div className={css.floating}>
        {ids.length > 0 && (
          <FloatingButton
            quiet
            icon={<CloseIcon size={20} />}
            tooltip={t('COMMON.SELECT_NONE')}
            onClick={() => table.setSelectedRows([])}
          />
        )}
        <span className={css.gap} />
        <FloatingActionButtons actions={[...(custom.left ?? []), ...(custom.right ?? [])]} />
        {actions.add && (
          <FloatingButton
            icon={<AddIcon size={24} />}
            tooltip={t('COMMON.NEW')}
            disabled={actions.add.disabled}
            disableReason={actions.add.disableReason ?? t('RIGHTS.MISSING')}
            onClick={actions.add.handler}
          />
        )}
      </div>
    </div>
  )
}
