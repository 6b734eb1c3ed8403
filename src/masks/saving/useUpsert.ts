import { useApolloClient } from '@apollo/client/react'
import { use, useCallback } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import { keepSaved } from '../../data/knownAnswers.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { listQueryOf } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { toServerCustomFields } from '../fields/customFields.ts'
import { attachmentsRelation, containsFileChanges } from '../files/attachments.tsx'
import { type MaskConfig, maskOfStored } from '../mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult } from '../record/form.ts'
import { formFields, recordRequest } from '../record/useRecordSource.ts'
import { changesOf } from '../record/values.ts'
import { useLostCreates } from './lostCreates.ts'
import type { Change } from './recordEditor.ts'

/** The standard save. It sends all values of a new record, but only the changed ones of an existing record. */
export function useUpsert(opened: MaskConfig, form: FormDefinition) {
  const client = useApolloClient()
  const read = useReadRecords()
  const beginCreate = useLostCreates(form.entity, opened.isCreateMode, form.filter?.(opened))
  const files = use(AttachmentsContext)
  const [upsert] = useDataMutation({ untyped: true, entity: form.entity, responseData: formFields(form) })
  return useCallback(
    async (change: FormChange): Promise<FormSaveResult> => {
      const { mask, values, stored } = change
      // A new record must not have an id, but presets and originals can contain one.
      const { id: _, ...created } = values
      const input = mask.isCreateMode ? created : { id: stored.id, ...changesOf(values, stored) }
      const attachements = files && attachmentsRelation(files, form)
      const relations = {
        ...form.relations?.(change),
        ...(attachements && { attachements }),
        ...(mask.isCreateMode && form.uploads?.(files?.temporaryFileUploads ?? [], change)),
      }
      const sent = form.input?.(input, change) ?? input
      const find = beginCreate()
      const hasRelations = Object.values(relations).some(Boolean)
      const result = await upsert(toServerCustomFields(sent), hasRelations ? { relations } : {})
      if (result.saved && form.answer) result.saved = form.answer(result.saved, change)
      // A repeated change of fields does no harm, but new files and list entries would be stored twice.
      if ((mask.isCreateMode || hasRelations) && result.failed && isPassing(result.failed.error))
        return {
          ...result,
          find: async () => {
            const id = mask.isCreateMode ? await find(sent) : stored.id
            if (id === 'missing' || id === 'unknown') return id
            const [record] = await read(recordRequest(maskOfStored(mask, id), form)).catch(() => [])
            if (!record) return mask.isCreateMode ? 'unknown' : 'missing'
            const list = form.attachments
            const isWhole =
              mask.isCreateMode || !files || !list || containsFileChanges(files, record[list], stored[list])
            return isWhole ? record : 'missing'
          },
        }
      if (result.saved && mask.isEditMode)
        keepSaved(client, listQueryOf(JSON.stringify(recordRequest(mask, form)), 1), result.saved)
      return result
    },
    [client, read, form, files, upsert, beginCreate],
  )
}

/** The change that a form saves. After a lost answer the form can still be that of a new record, which exists already. */
export function formChange(mask: MaskConfig, { values, stored, foundId }: Change): FormChange {
  if (foundId !== undefined) return { mask: maskOfStored(mask, foundId), values, stored }
  return { mask, values, stored: mask.isCreateMode ? {} : stored }
}
