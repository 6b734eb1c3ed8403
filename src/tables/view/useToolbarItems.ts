import { useTableStateBag } from '../grid/stateBag.tsx'
import type { ActionBarItem } from './ActionBar.tsx'
import { useTableEntity } from './contexts.tsx'
import type { TableActions } from './types.ts'
import { useDeleteRecords } from './useDeleteRecords.ts'

/** What can be done with records right now: actions that need a selection are there while it fits them. */
export function useToolbarItems(actions: TableActions) {
  const entity = useTableEntity() ?? ''
  const records = useTableStateBag()?.tableInstance?.selectedFlatRows.map((row) => row.original) ?? []
  const ids = records.map(({ id }) => id)
  const deleteRecords = useDeleteRecords()
  const { add, edit, remove, clone, openPaymentMask } = actions
  const forSelection = <T>(item: T | undefined) => (ids.length ? item : undefined)

  const items = {
    add: add && { ...leadsTo(add, undefined), dataTestId: `add-${entity}` },
    edit: edit && ids.length === 1 ? leadsTo(edit, ids[0]) : undefined,
    remove: forSelection(
      remove && {
        onClick: () => void deleteRecords(remove, ids),
        disabled: remove.disabled,
        disableReason: remove.disableReason,
        dataTestId: `delete-${entity}`,
      },
    ),
    export: forSelection(actions.export && { onClick: () => actions.export!(ids) }),
    go: forSelection(actions.transform && { onClick: () => actions.transform!(ids) }),
    clone: forSelection(clone && { onClick: () => clone.handler(), disabled: clone.disabled }),
    openPaymentMask: openPaymentMask && {
      onClick: () => openPaymentMask.handler(),
      disabled: openPaymentMask.disabled,
    },
  } satisfies Record<string, ActionBarItem | undefined>
  return { items, ids, records }
}

interface Leading<Id> {
  handler: (id: Id) => void
  getHref?: (id: Id) => string
  disabled?: boolean
  disableReason?: string
}

/** A link where the form has an address, so that it can be opened in a tab of its own; else a plain button. */
const leadsTo = <Id>({ handler, getHref, disabled, disableReason }: Leading<Id>, id: Id) => ({
  href: disabled ? undefined : getHref?.(id),
  onClick: getHref ? undefined : () => handler(id),
  disabled,
  disableReason,
})
