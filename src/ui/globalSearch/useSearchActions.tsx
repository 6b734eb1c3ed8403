import { ClipboardPaste, List } from 'lucide-react'
import type { ReactNode } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { useTenantNavigate } from '../../core/tenant.tsx'
import { usePermissions } from '../../data/permissions.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { useSearchHistory } from '../../data/searchHistory.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import { useDialogs } from '../layers/dialogs.tsx'
import { AddIcon } from '../look/icons.tsx'
import { useScreens } from '../screens/screens.tsx'
import { sections } from '../screens/sections.ts'
import { useMaskModal } from '../screens/useMaskModal.tsx'
import { useClipboardImport } from './useClipboardImport.tsx'
import { itemOf, type SearchableEntity } from './useGlobalSearch.ts'

const titles: Record<SearchableEntity, { create: TextKey; list: TextKey; insert?: TextKey }> = {
  customer: {
    create: 'CUSTOMER.ACTIONS.CREATE_NEW',
    insert: 'CUSTOMER.ACTIONS.INSERT_CUSTOMER',
    list: 'CUSTOMER.ACTIONS.LIST',
  },
  supplier: {
    create: 'SUPPLIER.ACTIONS.CREATE_NEW',
    insert: 'SUPPLIER.ACTIONS.INSERT_SUPPLIER',
    list: 'SUPPLIER.ACTIONS.LIST',
  },
  project: { create: 'PROJECT.ACTIONS.CREATE_NEW', list: 'PROJECT.ACTIONS.LIST' },
}

interface SearchAction {
  title: string
  icon: ReactNode
  onClick: () => void
}

/**
 * The actions after a search without the wanted result, such as creating the record. Each of them ends in the file of
 * the record.
 */
export function useSearchActions(entity: SearchableEntity) {
  const t = useT()
  const openMask = useMaskModal()
  const { open, close } = useDialogs()
  const navigate = useTenantNavigate()
  const { recordPath, PickFromListDialog } = useScreens()
  const readClipboard = useClipboardImport()
  const readRecords = useReadRecords()
  const { saveSearchItem } = useSearchHistory()
  const canCreate = usePermissions().permissions[entity].canAdd()
  const entryPoint = sections[entity].segment

  /** The address of the first record contains the ids of all. */
  const show = (ids: readonly (number | string)[]) => {
    const path = ids[0] !== undefined && recordPath(entity, ids[0])
    const search = ids.length > 1 ? `?${new URLSearchParams(ids.map((id) => ['ids', String(id)]))}` : ''
    if (path) navigate(path + search)
  }
  const create = (presets?: object) =>
    openMask({ entity, presets: { ...presets }, onSaved: ({ id }) => show([id as number]) })

  const insert = useOneAtATime(async () => {
    if (entity === 'project') return
    const company = await readClipboard(entity)
    if (!company) return
    trackEvent('AddFileFromImprint', { entryPoint })
    create(company)
  })
  const remember = async (id: number | string) => {
    const data = { id: null, number: null, name: null, ...(entity !== 'project' && { website: null }) }
    const [record] = await readRecords({ untyped: true, entity, data, filter: [{ id: { $eq: id } }], background: true })
    if (record) saveSearchItem(entity, itemOf(record))
  }
  const pickFromList = () => {
    trackEvent('Search', { entryPoint })
    const { id } = open(PickFromListDialog, {
      entity,
      multiple: true,
      onClose: () => close(id),
      onConfirm: (ids) => {
        close(id)
        show(ids)
        if (ids[0] !== undefined) remember(ids[0]).catch(() => {})
      },
    })
  }

  const { create: createNew, insert: insertNew, list } = titles[entity]
  const actions: SearchAction[] = [
    ...(canCreate ? [{ title: t(createNew), icon: <AddIcon size={20} />, onClick: () => create() }] : []),
    ...(canCreate && insertNew
      ? [{ title: t(insertNew), icon: <ClipboardPaste size={20} />, onClick: () => void insert() }]
      : []),
    { title: t(list), icon: <List size={20} />, onClick: pickFromList },
  ]
  return { actions, create }
}
