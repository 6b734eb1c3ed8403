import { useOpenInNewTab } from '../../core/tenant.tsx'
import { useIsScreenFrom } from '../../lib/dom.ts'
import type { ActionName } from '../../ui/buttons/actions.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { typeAheadOfLink } from '../../ui/screens/useTypedAhead.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import type { ActionBarItem } from './ActionBar.tsx'
import { offeredActions } from './customActions.tsx'
import type { ActionPlace, RecordId, TableAction, TableActions } from './types.ts'
import { useDeleteRecords } from './useDeleteRecords.ts'

/**
 * The actions currently available for a list and its selection: the standard ones, and the list's own for a section.
 * Toolbar, context menu, preview and phone bar only render them.
 */
export function useListActions(actions: TableActions, section?: ActionPlace) {
  const { entity = '' } = useTable()
  const ids: RecordId[] = useTableValue(({ selectedFlatRows }) => selectedFlatRows).map(({ original }) => original.id)
  const [first] = ids
  const only = ids.length === 1 ? first : undefined
  const deleteRecords = useDeleteRecords()
  const open = useOpenPage(actions.openInNewTab?.getPath)
  const { add, edit, remove, clone, custom } = actions

  const items: Items = {
    ...(add && {
      add: { ...leadsTo(add), ...(add.getHref && { onClick: typeAheadOfLink }), dataTestId: `add-${entity}` },
    }),
    ...(only !== undefined && {
      ...(edit && { edit: leadsTo(edit, only) }),
      ...(clone && { clone: leadsTo(clone) }),
      ...(open(only) && { open: open(only) }),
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
    }),
  }
  const own = { ...custom, left: offeredActions(custom?.left, ids.length, section) }
  return { items: ids.length > 1 ? itemsIn(section, items) : items, own, ids }
}

type Items = Partial<Record<ActionName, ActionBarItem>>

/** Actions for several selected records are in their own bar, separate from those of the list. */
function itemsIn(section: ActionPlace | undefined, { add, ...forSeveral }: Items): Items {
  if (section === 'selection') return forSeveral
  return { ...(add && { add }), ...(section !== 'toolbar' && forSeveral) }
}

/** A link if the form has an address, so that it can be opened in a new tab. Otherwise a button. */
export const leadsTo = ({ handler, getHref, disabled, disableReason }: TableAction, id?: RecordId): ActionBarItem => ({
  href: disabled ? undefined : getHref?.(id),
  onClick: getHref ? undefined : () => handler(id),
  disabled,
  disableReason,
})

/** Opens the page of a record, if it has one: on a phone in place of the list, otherwise in a new tab. */
function useOpenPage(getPath?: (id: RecordId) => string | undefined) {
  const { entity } = useTable()
  const { recordPath } = useScreens()
  const open = useOpenInNewTab()
  const isPhone = !useIsScreenFrom('sm')
  return (id: RecordId): ActionBarItem | undefined => {
    const path = getPath ? getPath(id) : entity && recordPath(entity, id)
    if (!path) return undefined
    return isPhone ? { href: path } : { onClick: () => open(path) }
  }
}
