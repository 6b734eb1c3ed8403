import { useT } from '../../i18n/texts.ts'
import { FloatingButton } from '../../ui/buttons/FloatingButton.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import css from './Table.module.css'

/** Clears a selection of several rows, some of which may be out of view. */
export function DeselectButton() {
  const t = useT()
  const table = useTable()
  const selected = useTableValue(({ state }) => state.selectedRowIds)
  if (Object.keys(selected).length < 2) return null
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
