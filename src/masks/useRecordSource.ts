import { type EntityType, entityDefinitions } from '../model/index.ts'
import { CUSTOM_FIELD_LIST_SELECTION } from './customFields.ts'
import type { FormDefinition, FormSource } from './form.ts'
import type { MaskConfig } from './mask.tsx'
import { useEntityRecord } from './useEntityRecord.ts'

/** The ordinary source of a form: the record is loaded by its id; a new one has none. */
export function useRecordSource(mask: MaskConfig, form: FormDefinition): FormSource {
  const id = recordId(mask.id)
  const request = {
    untyped: true as const,
    entity: form.entity,
    data: formFields(form),
    filter: [{ id: { $eq: id } }, ...(form.filter?.(mask) ?? [])],
  }
  const { value, loading, failed, refetch } = useEntityRecord(request, mask.isCreateMode)
  if (mask.isCreateMode) return { state: 'ready' }
  // Rows of the request before can stand in for a moment.
  if (value && String(value.id) === String(id)) return { state: 'ready', record: value, refetch }
  return { state: failed ? 'failed' : loading || value ? 'loading' : 'missing', refetch }
}

/** Everything that a form loads, and that its save answers. */
export const formFields = ({ entity, fields }: FormDefinition<EntityType>) => ({
  ...fields,
  ...('customFieldList' in entityDefinitions[entity].fieldDefinitions && {
    customFieldList: [CUSTOM_FIELD_LIST_SELECTION] as const,
  }),
})

/** Addresses carry ids as text; the server's are numbers, except where they are UUIDs. */
const recordId = (id: MaskConfig['id']) => (typeof id === 'string' && /^\d+$/.test(id) ? Number(id) : id)
