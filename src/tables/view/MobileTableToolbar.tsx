import { use } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsUpright } from '../../lib/dom.ts'
import { AddButton } from '../../ui/buttons/AddButton.tsx'
import { namedActions } from '../../ui/buttons/actions.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { Layer } from '../../ui/layers/layers.tsx'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { CustomActionIcons } from './customActions.tsx'
import { FilterChips, useFilterChips } from './FilterChips.tsx'
import { PageHeadContext } from './pageHead.tsx'
import { useChosenText } from './SelectionBar.tsx'
import { hasQuickSearch, TableSearchField } from './TableSearchField.tsx'
import css from './toolbar.module.css'
import { useListActions } from './useListActions.ts'
import { type ToolbarProps, useViewActions } from './useViewActions.ts'

/**
 * The toolbar of a list on phones. The chips are above the list; the actions are below it, where the thumb reaches
 * them. In landscape, both are in the header of the page, if it has one.
 */
export function MobileTableToolbar(props: ToolbarProps) {
  const { actions, open } = props
  const t = useT()
  const table = useTable()
  const { items, own, ids } = useListActions(actions, 'mobile')
  const { group, columns, layout, createWidget, print, settings, sortColumn, sortOrder } = useViewActions(props)
  const chips = useFilterChips()
  const isSearchable = useTableValue(hasQuickSearch)
  const isSelecting = useTableValue(({ state }) => state.underPressSelect)
  const deselect = () => table.setSelectedRows([])
  const isUpright = useIsUpright()
  const isChosen = ids.length > 0
  const atHand = own.left.filter((action) => action.atHand)
  const others = own.left.filter((action) => !action.atHand)
  const chosen = useChosenText()
  return (
    <div className={isUpright || use(PageHeadContext) === undefined ? css.phone : css.lying}>
      {!!chips?.length && (
        <div className={css.chipsRow}>
          <FilterChips chips={chips} />
        </div>
      )}
      <div className={css.foot}>
        {isSelecting && <Layer leave={deselect} />}
        {isChosen && (
          <>
            <IconButtonWithTooltip
              quiet
              size="large"
              icon={<CloseIcon size={20} />}
              tooltip={t('COMMON.SELECT_NONE')}
              onClick={deselect}
            />
            <b role="status">{chosen}</b>
          </>
        )}
        {isSearchable ? <TableSearchField isShort={isChosen} /> : <i className={css.most} />}
        {chips && <ActionIconButton action="filter" size="large" onClick={() => open('filter')} />}
        <ToolbarMenu
          size="large"
          sections={[
            [group, columns, layout, createWidget, print, settings],
            [sortColumn, sortOrder],
            [...others, ...namedActions(items, ['edit', 'clone', 'remove'], t)],
          ]}
        />
        {isChosen ? (
          actions.convert ? (
            <ConvertButton size="large" {...actions.convert} />
          ) : (
            <CustomActionIcons size="large" actions={atHand} />
          )
        ) : (
          items.add && <AddButton isShort size="large" {...items.add} />
        )}
      </div>
    </div>
  )
}
