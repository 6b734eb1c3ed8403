import { List, Plus } from 'lucide-react'
import { use } from 'react'
import { usePermissions } from '../data/permissions.ts'
import { useReadRecords } from '../data/readRecords.ts'
import type { AnyShape, DataFilter } from '../data/request.ts'
import { searchHistoryEntities, useSearchHistory } from '../data/searchHistory.ts'
import { useT } from '../i18n/texts.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { useDialogs } from '../ui/layers/dialogs.tsx'
import { type MaskProps, useScreens } from '../ui/screens/screens.tsx'
import { useOpenForm } from '../ui/screens/useOpenForm.tsx'
import { PickerFooterBar, PickerFooterButton } from './PickerFooterBar.tsx'
import { ClosePickerContext } from './PickerPopover.tsx'
import { TypedTextContext } from './typedText.tsx'

interface Props {
  entity: EntityType
  multiple?: boolean
  /** Hears the record, with `multiple` a list. */
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own kind of record
  onChange?: (picked: any) => void
  /** What is asked of the picked record. */
  data?: AnyShape
  /** Which records can be picked. */
  prefilter?: DataFilter
  /** Whose a new record is. */
  template?: MaskProps['template']
  hideAddButton?: boolean
  hideListButton?: boolean
}

/** Under a picker: creates a record and picks it, or picks from the entity's own list. What has no form or list has no button. */
export function PickerFooter({
  entity,
  multiple = false,
  onChange,
  data,
  prefilter,
  template,
  hideAddButton,
  hideListButton,
}: Props) {
  const t = useT()
  const { masks, lists, PickFromListDialog } = useScreens()
  const { untypedPermissions } = usePermissions()
  const closePicker = use(ClosePickerContext)
  const typed = use(TypedTextContext)
  const openForm = useOpenForm()
  const { open, close } = useDialogs()
  const pick = usePickByIds({ entity, data, prefilter, multiple, onChange })

  const canAdd = !hideAddButton && masks[entity] && untypedPermissions(entity, template?.entity).canAdd()
  const canList = !hideListButton && lists[entity]
  if (!canAdd && !canList) return null

  const create = () => {
    closePicker()
    openForm({ entity, template, presets: named(entity, typed.get()), onSaved: ({ id }) => pick([id as number]) })
  }
  const openList = () => {
    closePicker()
    const { id } = open(PickFromListDialog, {
      entity,
      multiple,
      prefilter,
      onClose: () => close(id),
      onConfirm: (ids) => {
        close(id)
        pick(ids)
      },
    })
  }
  return (
    <PickerFooterBar>
      {canAdd && (
        <PickerFooterButton startIcon={<Plus size={18} aria-hidden />} onClick={create}>
          {t('COMMON.NEW')}
        </PickerFooterButton>
      )}
      {canList && (
        <PickerFooterButton startIcon={<List size={18} aria-hidden />} onClick={openList}>
          {t('COMMON.LIST')}
        </PickerFooterButton>
      )}
    </PickerFooterBar>
  )
}

/** The fields that hold the name of a record, where it has just one. */
const nameFields: Partial<Record<EntityType, readonly string[]>> = {
  customer: ['firm1', 'name'],
  supplier: ['firm1', 'name'],
  project: ['name'],
}

/** A new record is called what was searched for; who has typed a number meant no name. */
function named(entity: EntityType, typed: string) {
  const isName = /[^\d\s]/.test(typed)
  return isName
    ? nameFields[entity] && Object.fromEntries(nameFields[entity].map((field) => [field, typed.trim()]))
    : undefined
}

/** Forms and lists know other fields of a record than the picker would have brought: it is asked for once more. */
function usePickByIds({ entity, data, prefilter = [], multiple, onChange }: Props) {
  const read = useReadRecords()
  const { saveSearchItem } = useSearchHistory()
  const known = searchHistoryEntities.find((one) => one === entity)
  const pick = async (ids: readonly (number | string)[]) => {
    const filter = [...prefilter, { id: { $in: ids } }]
    const named = 'name' in entityDefinitions[entity].fieldDefinitions && { name: null }
    const found = await read({ untyped: true, entity, data: { id: null, ...named, ...data }, filter }, ids.length)
    // Short lists always come as a whole.
    const records = found.filter((record) => ids.some((id) => String(id) === String(record.id)))
    if (multiple) return onChange?.(records)
    const [record] = records
    if (!record) return
    onChange?.(record)
    const { id, number, name } = record
    if (known && number && name) saveSearchItem(known, { id: String(id), number: String(number), name })
  }
  // The user has been told why a request failed; then nothing is picked.
  return (ids: readonly (number | string)[]) => void pick(ids).catch(() => {})
}
