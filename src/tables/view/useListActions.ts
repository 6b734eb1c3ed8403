import { useOpenInNewTab } from '../../core/tenant.tsx'
import type { ActionName } from '../../ui/actions.ts'
import { useScreens } from '../../ui/screens.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { ActionBarItem } from './ActionBar.tsx'
import { useTableEntity } from './contexts.tsx'
import type { RecordId, TableActions } from './types.ts'
import { useDeleteRecords } from './useDeleteRecords.ts'

/**
 * What can be done with a list and its selected records right now. Toolbar, context menu and phone bar draw it; what an
 * action is called and how it looks stands in `ui/actions.ts`.
 */
export function useListActions(actions: TableActions) {
  const entity = useTableEntity() ?? ''
  const records = useTableStateBag()?.tableInstance.selectedFlatRows.map((row) => row.original) ?? []
  const ids: RecordId[] = records.map(({ id }) => id)
  const [first] = ids
  const only = ids.length === 1 ? first : undefined
  const deleteRecords = useDeleteRecords()
  const open = useOpenPage(actions.openInNewTab?.getPath)
  const { add, edit, remove, clone, openPaymentMask } = actions

  const items: Partial<Record<ActionName, ActionBarItem>> = {
    ...(add && { add: { ...leadsTo(add, undefined), dataTestId: `add-${entity}` } }),
    ...(openPaymentMask && { openPaymentMask: button(openPaymentMask) }),
    ...(only !== undefined && {
      ...(edit && { edit: leadsTo(edit, only) }),
      ...(open(only) && { open: { onClick: open(only) } }),
    }),
    ...(first !== undefined && {
      ...(remove && {
        remove: { ...button(remove), onClick: () => void deleteRecords(remove, ids), dataTestId: `delete-${entity}` },
      }),
      ...(clone && { clone: button(clone) }),
      ...(actions.export && { export: { onClick: () => actions.export!(ids) } }),
      ...(actions.transform && { go: { onClick: () => actions.transform!(ids) } }),
    }),
  }
  return { items, ids, records }
}

interface Leading<Id> {
  handler: (id: Id) => void
  getHref?: (id: Id) => string
  disabled?: boolean
  disableReason?: string
}

const button = ({ handler, disabled, disableReason }: Leading<never>): ActionBarItem => ({
  onClick: () => (handler as () => void)(),
  disabled,
  disableReason,
})

/** A link where the form has an address, so that it can be opened in a tab of its own; else a plain button. */
const leadsTo = <Id>({ handler, getHref, disabled, disableReason }: Leading<Id>, id: Id): ActionBarItem => ({
  href: disabled ? undefined : getHref?.(id),
  onClick: getHref ? undefined : () => handler(id),
  disabled,
  disableReason,
})

/** Shows a record beside the list, where it has a page. */
function useOpenPage(getPath?: (id: RecordId) => string | undefined) {
  const entity = useTableEntity()
  const { recordPath } = useScreens()
  const open = useOpenInNewTab()
  return (id: RecordId) => {
    const path = getPath ? getPath(id) : entity && recordPath(entity, id)
    return path ? () => open(path) : undefined
  }
}
