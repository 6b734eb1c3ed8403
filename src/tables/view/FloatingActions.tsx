import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { AddIcon, CloseIcon } from '../../ui/icons.tsx'
import { Layer } from '../../ui/layers.tsx'
import { useTable } from '../grid/stateBag.tsx'
import { FloatingActionButtons, useCustomActions } from './customActions.tsx'
import { FloatingButton } from './FloatingButton.tsx'
import css from './Table.module.css'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

/** On small screens what one does most floats over the end of the list, within reach of the thumb. */
export function FloatingActions({ actions }: { actions: TableActions }) {
  const t = useT()
  const table = useTable()
  const isPhone = !useIsScreenFrom('sm')
  const { ids, records } = useListActions(actions)
  const custom = useCustomActions({
    custom: actions.custom,
    selectedRowsIdsList: ids,
    selectedRowsData: records,
    section: 'mobile',
  })
  const deselect = () => table.setSelectedRows([])
  return (
    <div className={css.floating}>
      {isPhone && table.state.underPressSelect && <Layer leave={deselect} />}
      {ids.length > 0 && (
        <FloatingButton quiet icon={<CloseIcon size={20} />} tooltip={t('COMMON.SELECT_NONE')} onClick={deselect} />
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
  )
}
