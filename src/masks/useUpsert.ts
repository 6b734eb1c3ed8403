import { use, useCallback } from 'react'
import { AttachmentsContext } from '../data/files.tsx'
import { useDataMutation } from '../data/save.ts'
import { attachmentsRelation } from './attachments.tsx'
import { toServerCustomFields } from './customFields.ts'
import type { FormChange, FormDefinition } from './form.ts'
import type { MaskConfig } from './mask.tsx'
import { formFields } from './useRecordSource.ts'
import { changedFields, pickSelectedFields } from './values.ts'

/** The ordinary way to save: a new record with all its values, an existing one with what has changed. */
export function useUpsert(_mask: MaskConfig, form: FormDefinition) {
  const files = use(AttachmentsContext)
  const [upsert] = useDataMutation({ untyped: true, entity: form.entity, responseData: formFields(form) })
  return useCallback(
    (change: FormChange) => {
      const { mask, values, stored } = change
      // The id says which record is meant; what a preset or a template carries must not.
      const { id: _, ...created } = values
      const input = mask.isCreateMode
        ? created
        : pickSelectedFields({ ...values, id: stored.id }, changedFields(values, stored))
      const attachements = files && attachmentsRelation(files, form)
      const relations = {
        ...form.relations?.(change),
        ...(attachements && { attachements }),
        ...(mask.isCreateMode && form.uploads?.(files?.temporaryFileUploads ?? [], change)),
      }
      return upsert(
        toServerCustomFields(form.input?.(input, change) ?? input),
        Object.values(relations).some(Boolean) ? { relations } : {},
      )
    },
    [form, files, upsert],
  )
}
