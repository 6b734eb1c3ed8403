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
import { useMaskModal } from '../ui/screens/useMaskModal.tsx'
import { PickerFooterBar, PickerFooterButton } from './PickerFooterBar.tsx'
import { ClosePickerContext } from './PickerPopover.tsx'
import { readPersonName } from './personName.ts'
import { TypedTextContext } from './typedText.tsx'

interface Props {
  entity: EntityType
  multiple?: boolean
  /** Receives the record, or an array with `multiple`. */
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own type of record
  onChange?: (picked: any) => void
  /** The fields to load of the picked record. */
  data?: AnyShape
  /** Limits the records that can be picked. */
  prefilter?: DataFilter
  /** The record that a new one belongs to. */
  template?: MaskProps['template']
  hideAddButton?: boolean
  hideListButton?: boolean
}

/**
 * Buttons below a picker: one creates a record and picks it, the other picks from the entity's full list. Entities
 * without a form or list have no such button.
 */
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
  const openMask = useMaskModal()
  const { open, close } = useDialogs()
  const pick = usePickByIds({
    entity,
    data,
    prefilter,
    multiple,
    onChange: (picked) => {
      // Ends a search that the field still shows.
      closePicker()
      onChange?.(picked)
    },
  })

  const canAdd = !hideAddButton && masks[entity] && untypedPermissions(entity, template?.entity).canAdd()
  const canList = !hideListButton && lists[entity]
  if (!canAdd && !canList) return null

  const create = () => {
    closePicker({ keepsSearch: true })
    openMask({ entity, template, ...named(entity, typed.get()), onSaved: ({ id }) => pick([id as number]) })
  }
  const openList = () => {
    closePicker({ keepsSearch: true })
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

/** The fields that contain the name of a new record. */
const nameFields: Partial<Record<EntityType, readonly string[]>> = {
  customer: ['firm1', 'name'],
  supplier: ['firm1', 'name'],
  project: ['name'],
  ticket: ['title'],
}

/** Presets the name of a new record with the search text, unless it is only a number. */
function named(entity: EntityType, typed: string) {
  const name = typed.trim()
  if (!/[^\d\s]/.test(name)) return undefined
  if (entity === 'contact') {
    const { isFemale, fields } = readPersonName(name)
    return { presets: fields, isTyped: true, params: isFemale ? { isFemale: 'true' } : undefined }
  }
  const fields = nameFields[entity]
  return fields && { presets: Object.fromEntries(fields.map((field) => [field, name])), isTyped: true }
}

/** Loads the picked records again, because forms and lists load other fields than the picker needs. */
function usePickByIds({ entity, data, prefilter = [], multiple, onChange }: Props) {
  const read = useReadRecords()
  const { saveSearchItem } = useSearchHistory()
  const known = searchHistoryEntities.find((one) => one === entity)
  const pick = async (ids: readonly (number | string)[]) => {
    const filter = [...prefilter, { id: { $in: ids } }]
    const named = 'name' in entityDefinitions[entity].fieldDefinitions && { name: null }
    const found = await read({ untyped: true, entity, data: { id: null, ...named, ...data }, filter }, ids.length)
    // For some short lists the server ignores filters and returns all records.
    const records = found.filter((record) => ids.some((id) => String(id) === String(record.id)))
    if (multiple) return onChange?.(records)
    const [record] = records
    if (!record) return
    onChange?.(record)
    const { id, number, name } = record
    if (known && number && name) saveSearchItem(known, { id: String(id), number: String(number), name })
  }
  // The error is already shown to the user, and nothing is picked.
  return (ids: readonly (number | string)[]) => void pick(ids).catch(() => {})
}
