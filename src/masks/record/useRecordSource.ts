import { useEffect, useState } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import { fieldsOfRights } from '../../data/permissions.ts'
import type { AnyRequest } from '../../data/request.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import { CUSTOM_FIELD_LIST_SELECTION } from '../fields/customFields.ts'
import type { MaskConfig } from '../mask.tsx'
import { placeOf } from '../saving/editorPlace.ts'
import type { RecordEditor } from '../saving/recordEditor.ts'
import type { FormDefinition, FormSource } from './form.ts'
import { useEntityRecord } from './useEntityRecord.ts'
import type { FormValues } from './values.ts'

/** The standard source of a form. It loads the record by its id; a new record needs no request. */
export function useRecordSource(mask: MaskConfig, form: FormDefinition): FormSource {
  const id = recordId(mask.id)
  const request = recordRequest(mask, form)
  // A record created in this form is known from its save.
  const [isWanted, setWanted] = useState(mask.isEditMode)
  const isSaving = useIsBeingSaved(form.entity, id)
  const { value, loading, failed, refetch: reload } = useEntityRecord(id, { ...request, skip: !isWanted || isSaving })
  const [saved, setSaved] = useState<{ record: FormValues; instead: FormValues | null }>()
  // The latest loaded record, because a colleague's change may have been loaded during the save.
  const loaded = useLatest(value)
  const keep = (answer: FormValues) => setSaved({ record: { ...loaded.current, ...answer }, instead: loaded.current })
  const refetch = () => {
    setWanted(true)
    return reload()
  }
  // Loads the record again after other changes on this page, for example by a preview that had to wait for its lock. The
  // form's own save is recognised by its fields.
  useEntityEvents((event) => {
    if (event.type !== 'upsert' || event.entity !== form.entity || String(event.data?.id) !== String(id)) return
    if (mask.isEditMode && !isEqual(event.fields, request.data)) void refetch()
  })
  if (mask.isCreateMode) return { state: 'ready', keep }
  // Shows the saved record until a newer one is loaded, so that the older one does not reappear during the request.
  if (saved && value && value !== saved.instead) setSaved(undefined)
  const record = saved && (!value || value === saved.instead) ? saved.record : value
  // For a moment, the result can still contain the previous record.
  if (record && String(record.id) === String(id)) return { state: 'ready', record, refetch, keep }
  return { state: failed ? 'failed' : loading || isSaving || record ? 'loading' : 'missing', refetch }
}

/**
 * Whether a preview is still saving what the user has typed there before opening the form, also what has waited for the
 * server. If that takes too long, the form opens and receives the change later.
 */
function useIsBeingSaved(entity: EntityType, id: unknown) {
  const { get } = useInputKeeper<RecordEditor>(placeOf(entity, [id]))
  const [save, setSave] = useState(() => {
    const editor = get()
    // Not before the first render is complete, because the preview shows the state of the save.
    return editor?.isUnanswered() ? Promise.resolve().then(editor.retry) : editor?.settled()
  })
  useEffect(() => {
    if (!save) return
    const end = () => setSave(undefined)
    save.then(end, end)
    const timer = setTimeout(end, PATIENCE)
    return () => clearTimeout(timer)
  }, [save])
  return !!save
}
/** In ms. */
const PATIENCE = 5000

/** The request that loads the record of a form. */
export const recordRequest = (mask: MaskConfig, form: FormDefinition): AnyRequest => ({
  untyped: true,
  // Not batched, so that the user can type as soon as the record has arrived.
  batch: false,
  entity: form.entity,
  data: formFields(form),
  vars: form.vars,
  filter: [{ id: { $eq: recordId(mask.id) } }, ...(form.filter?.(mask) ?? [])],
})

/** All fields that a form loads and that its save returns. */
export const formFields = ({ entity, fields }: FormDefinition<EntityType>) => ({
  ...fieldsOfRights(entity),
  ...fields,
  ...('customFieldList' in entityDefinitions[entity].fieldDefinitions && {
    customFieldList: [CUSTOM_FIELD_LIST_SELECTION] as const,
  }),
})

/** Ids in addresses are strings. The server uses numbers, except for UUIDs. */
const recordId = (id: MaskConfig['id']) => (typeof id === 'string' && /^\d+$/.test(id) ? Number(id) : id)
