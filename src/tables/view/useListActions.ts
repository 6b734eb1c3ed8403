import { useOpenInNewTab } from '../../core/tenant.tsx'
import type { ActionName } from '../../ui/buttons/actions.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import type { ActionBarItem } from './ActionBar.tsx'
import { useCustomActions } from './customActions.tsx'
import type { ActionPlace, RecordId, TableAction, TableActions } from './types.ts'
import { useDeleteRecords } from './useDeleteRecords.ts'

/**
 * What can be done with a list and its selected records right now: the usual, and the list's own as far as it is meant
 * for a section. Toolbar, context menu, preview and phone bar only draw it.
 */
export function useListActions(actions: TableActions, section?: ActionPlace) {
  const { entity = '' } = useTable()
  const records = useTableValue(({ selectedFlatRows }) => selectedFlatRows).map((row) => row.original)
  const ids: RecordId[] = records.map(({ id }) => id)
  const [first] = ids
  const only = ids.length === 1 ? first : undefined
  const deleteRecords = useDeleteRecords()
  const open = useOpenPage(actions.openInNewTab?.getPath)
  const { add, edit, remove, clone, openPaymentMask, custom } = actions

  const items: Partial<Record<ActionName, ActionBarItem>> = {
    ...(add && { add: { ...leadsTo(add), dataTestId: `add-${entity}` } }),
    ...(openPaymentMask && { openPaymentMask: leadsTo(openPaymentMask) }),
    ...(only !== undefined && {
      ...(edit && { edit: leadsTo(edit, only) }),
      ...(clone && { clone: leadsTo(clone) }),
      ...(open(only) && { open: { onClick: open(only) } }),
    }),
    ...(first !== undefined && {
      ...(remove && {
        remove: {
          disabled: remove.disabled,
          disableReason: remove.disableReason,
          onClick: () => void deleteRecords(remove, ids),
          dataTestId: `delete-${entity}`,
        },
      }),
      ...(actions.export && { export: { onClick: () => actions.export!(ids) } }),
      ...(actions.transform && { go: { onClick: () => actions.transform!(ids) } }),
    }),
  }
  const own = useCustomActions({ custom, selectedRowsIdsList: ids, selectedRowsData: records, section })
  return { items: only === undefined && first !== undefined ? itemsIn(section, items) : items, own, ids }
}

/** What can be done with several records stands in a bar of its own, apart from what concerns the list. */
function itemsIn(
  section: ActionPlace | undefined,
  items: Partial<Record<ActionName, ActionBarItem>>,
): Partial<Record<ActionName, ActionBarItem>> {
  const { add, openPaymentMask, ...forSeveral } = items
  if (section === 'selection') return forSeveral
  return section === 'toolbar' ? { ...(add && { add }), ...(openPaymentMask && { openPaymentMask }) } : items
}

/** A link where the form has an address, so that it can be opened in a tab of its own; else a plain button. */
const leadsTo = ({ handler, getHref, disabled, disableReason }: TableAction, id?: RecordId): ActionBarItem => ({
  href: disabled ? undefined : getHref?.(id),
  onClick: getHref ? undefined : () => handler(id),
  disabled,
  disableReason,
})

/** Shows a record beside the list, where it has a page. */
function useOpenPage(getPath?: (id: RecordId) => string | undefined) {
  const { entity } = useTable()
  const { recordPath } = useScreens()
  const open = useOpenInNewTab()
  return (id: RecordId) => {
    const path = getPath ? getPath(id) : entity && recordPath(entity, id)
    return path ? () => open(path) : undefined
  }
}
