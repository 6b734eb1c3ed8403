import { List } from 'lucide-react'
import { useTenantNavigate } from '../core/tenant.tsx'
import { usePermissions } from '../data/permissions.ts'
import { type TextKey, useT } from '../i18n/texts.ts'
import { BaseActionButton } from '../ui/BaseActionButton.tsx'
import { useDialogs } from '../ui/dialogs.tsx'
import type { SearchableEntity } from '../ui/globalSearch/useGlobalSearch.ts'
import { AddIcon } from '../ui/icons.tsx'
import { useScreens } from '../ui/screens.tsx'
import { useOpenForm } from '../ui/useOpenForm.tsx'
import css from './SearchActions.module.css'

const titles: Record<SearchableEntity, { create: TextKey; list: TextKey }> = {
  customer: { create: 'CUSTOMER.ACTIONS.CREATE_NEW', list: 'CUSTOMER.ACTIONS.LIST' },
  supplier: { create: 'SUPPLIER.ACTIONS.CREATE_NEW', list: 'SUPPLIER.ACTIONS.LIST' },
}

/** Below the hits of a search, for whoever has searched in vain. */
export function SearchActions({ entity }: { entity: SearchableEntity }) {
  const t = useT()
  const openForm = useOpenForm()
  const { open, close } = useDialogs()
  const navigate = useTenantNavigate()
  const { recordPath, PickFromListDialog } = useScreens()
  const canCreate = usePermissions().permissions[entity].canAdd()

  /** Several records stand in the address of the first. */
  const show = (ids: readonly (number | string)[]) => {
    const path = ids[0] !== undefined && recordPath(entity, ids[0])
    const search = ids.length > 1 ? `?${new URLSearchParams(ids.map((id) => ['ids', String(id)]))}` : ''
    if (path) navigate(path + search)
  }
  const pickFromList = () => {
    const { id } = open(PickFromListDialog, {
      entity,
      multiple: true,
      onClose: () => close(id),
      onConfirm: (ids) => {
        close(id)
        show(ids)
      },
    })
  }
  return (
    <div className={css.actions}>
      {canCreate && (
        <BaseActionButton
          icon={<AddIcon size={20} />}
          title={t(titles[entity].create)}
          onClick={() => openForm({ entity, onSaved: ({ id }) => show([id as number]) })}
        />
      )}
      <BaseActionButton icon={<List size={20} />} title={t(titles[entity].list)} onClick={pickFromList} />
    </div>
  )
}
