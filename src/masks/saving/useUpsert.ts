import { useApolloClient } from '@apollo/client/react'
import { use, useCallback } from 'react'
import { AttachmentsContext } from '../../data/files.tsx'
import { keepSaved } from '../../data/knownAnswers.ts'
import { listQueryOf } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { toServerCustomFields } from '../fields/customFields.ts'
import { attachmentsRelation } from '../files/attachments.tsx'
import type { MaskConfig } from '../mask.tsx'
import type { FormChange, FormDefinition } from '../record/form.ts'
import { formFields, recordRequest } from '../record/useRecordSource.ts'
import { changedFields, pickSelectedFields } from '../record/values.ts'

/** The standard save. It sends all values of a new record, but only the changed ones of an existing record. */
export function useUpsert(_mask: MaskConfig, form: FormDefinition) {
  const client = useApolloClient()
  const files = use(AttachmentsContext)
  const [upsert] = useDataMutation({ untyped: true, entity: form.entity, responseData: formFields(form) })
  return useCallback(
    async (change: FormChange) => {
      const { mask, values, stored } = change
      // A new record must not have an id, but presets and originals can contain one.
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
      const result = await upsert(
        toServerCustomFields(form.input?.(input, change) ?? input),
        Object.values(relations).some(Boolean) ? { relations } : {},
      )
      if (result.saved && mask.isEditMode)
        keepSaved(client, listQueryOf(JSON.stringify(recordRequest(mask, form)), 1), result.saved)
      return result
    },
    [client, form, files, upsert],
  )
}
