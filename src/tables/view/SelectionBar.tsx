import { useT } from '../../i18n/texts.ts'
import type { ActionName } from '../../ui/buttons/actions.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { chosenPart } from '../grid/TableHeader.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { CustomActionIcons } from './customActions.tsx'
import css from './Table.module.css'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

/** The number of selected records as a text, such as "3 ausgewählt". */
export const useChosenText = () => `${useTableValue(chosenPart)} ${useT()('COMMON.CHOSEN')}`

/** Shows the number of selected records and the actions for all of them, if several are selected. */
export function SelectionBar({ actions }: { actions: TableActions }) {
  const t = useT()
  const table = useTable()
  const chosen = useChosenText()
  const { items, own, ids } = useListActions(actions, 'selection')
  if (ids.length < 2) return null
  return (
    <div className={css.chosen} role="group" aria-label={chosen}>
      <b role="status">{chosen}</b>
      <CustomActionIcons actions={own.left} />
      {Object.entries(items).map(([name, item]) => (
        <ActionIconButton key={name} action={name as ActionName} {...item} />
      ))}
      <BaseActionButton
        icon={<CloseIcon size={20} />}
        title={t('COMMON.SELECT_NONE')}
        onClick={() => table.setSelectedRows([])}
      />
    </div>
  )
}
