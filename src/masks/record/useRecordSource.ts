import { useState } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import type { AnyRequest } from '../../data/request.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { CUSTOM_FIELD_LIST_SELECTION } from '../fields/customFields.ts'
import type { MaskConfig } from '../mask.tsx'
import type { FormDefinition, FormSource } from './form.ts'
import { useEntityRecord } from './useEntityRecord.ts'
import type { FormValues } from './values.ts'

/** The ordinary source of a form: the record is loaded by its id; a new one has none. */
export function useRecordSource(mask: MaskConfig, form: FormDefinition): FormSource {
  const id = recordId(mask.id)
  const request = recordRequest(mask, form)
  // A record that was created here is known from its save.
  const [isWanted, setWanted] = useState(mask.isEditMode)
  const { value, loading, failed, refetch: reload } = useEntityRecord(id, request, !isWanted)
  const [saved, setSaved] = useState<{ record: FormValues; instead: FormValues | null }>()
  // Somebody else's change may have been loaded while the save was on its way.
  const loaded = useLatest(value)
  const keep = (answer: FormValues) => setSaved({ record: { ...loaded.current, ...answer }, instead: loaded.current })
  const refetch = () => {
    setWanted(true)
    return reload()
  }
  const [opened] = useState(() => Date.now())
  useEntityEvents((event, begun) => {
    // A preview was still saving the record when the form asked for it.
    const isMeant = event.type === 'upsert' && event.entity === form.entity && String(event.data?.id) === String(id)
    if (mask.isEditMode && isMeant && begun < opened) void refetch()
  })
  if (mask.isCreateMode) return { state: 'ready', keep }
  // What was saved holds until something newer is loaded, and does not come back while that is loaded again.
  if (saved && value && value !== saved.instead) setSaved(undefined)
  const record = saved && (!value || value === saved.instead) ? saved.record : value
  // Rows of the request before can stand in for a moment.
  if (record && String(record.id) === String(id)) return { state: 'ready', record, refetch, keep }
  return { state: failed ? 'failed' : loading || record ? 'loading' : 'missing', refetch }
}

/** What loads the record of a form. */
export const recordRequest = (mask: MaskConfig, form: FormDefinition): AnyRequest => ({
  untyped: true,
  // One may type as soon as the record is there, whatever else is still on its way.
  batch: false,
  entity: form.entity,
  data: formFields(form),
  vars: form.vars,
  filter: [{ id: { $eq: recordId(mask.id) } }, ...(form.filter?.(mask) ?? [])],
})

/** Everything that a form loads, and that its save answers. */
export const formFields = ({ entity, fields }: FormDefinition<EntityType>) => ({
  ...fields,
  ...('customFieldList' in entityDefinitions[entity].fieldDefinitions && {
    customFieldList: [CUSTOM_FIELD_LIST_SELECTION] as const,
  }),
})

/** Addresses carry ids as text; the server's are numbers, except where they are UUIDs. */
const recordId = (id: MaskConfig['id']) => (typeof id === 'string' && /^\d+$/.test(id) ? Number(id) : id)
