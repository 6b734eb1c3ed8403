import { useT } from '../../i18n/texts.ts'
import { FloatingButton } from '../../ui/buttons/FloatingButton.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { useTable } from '../grid/stateBag.tsx'
import css from './Table.module.css'

/** Takes back the selection of several rows, some of which may have been scrolled away. */
export function DeselectButton() {
  const t = useT()
  const table = useTable()
  if (Object.keys(table.state.selectedRowIds).length < 2) return null
  return (
    <FloatingButton
      className={css.deselect}
      quiet
      icon={<CloseIcon size={20} />}
      label={t('COMMON.SELECT_NONE')}
      onClick={() => table.setSelectedRows([])}
    />
  )
}
