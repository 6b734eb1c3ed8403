import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { actionLooks } from '../../ui/buttons/actions.ts'
import { FloatingButton } from '../../ui/buttons/FloatingButton.tsx'
import { Layer } from '../../ui/layers/layers.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { CustomActionIcons } from './customActions.tsx'
import css from './Table.module.css'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

/** On small screens the most common actions float over the end of the list, in reach of the thumb. */
export function FloatingActions({ actions }: { actions: TableActions }) {
  const t = useT()
  const table = useTable()
  const isPhone = !useIsScreenFrom('sm')
  const isSelecting = useTableValue(({ state }) => state.underPressSelect)
  const { items, own, ids } = useListActions(actions, 'mobile')
  const deselect = () => table.setSelectedRows([])
  return (
    <div className={css.floating}>
      {isPhone && isSelecting && <Layer leave={deselect} />}
      {(isPhone ? ids.length > 0 : ids.length === 1) && (
        <FloatingButton quiet icon={<CloseIcon size={20} />} tooltip={t('COMMON.SELECT_NONE')} onClick={deselect} />
      )}
      <span className={css.gap} />
      <CustomActionIcons actions={own.left} Button={FloatingButton} />
      {items.add && (
        <FloatingButton
          disableReason={t('RIGHTS.MISSING')}
          {...items.add}
          icon={<actionLooks.add.IconComponent size={24} />}
          tooltip={t(actionLooks.add.title)}
        />
      )}
    </div>
  )
}
