import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { use, useEffect } from 'react'
import { useFormContext } from 'react-hook-form'
import { useEntityEventsContext } from '../../data/events.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import { type ParsedServerError, ServerErrors } from '../../data/serverErrors.ts'
import { textOf } from '../../i18n/texts.ts'
import { attachmentsRelation } from '../../masks/files/attachments.tsx'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import { SERVER_ERROR } from '../../masks/saving/formErrors.ts'
import type { EntityType } from '../../model/index.ts'
import { descriptionOf } from '../../model/kinds.ts'
import { useDraft, useDraftHolder } from './draft.tsx'

const parsed = (error: unknown, kind: EntityType): ParsedServerError[] =>
  CombinedGraphQLErrors.is(error) ? ServerErrors.parseErrors(error.errors, kind) : []

/** Contracts have a number field of their own, but the server's errors call it `number`. */
export const fieldOfError = (entity: EntityType, { property }: ParsedServerError) =>
  (property === 'number' && descriptionOf(entity)?.number) || property

const messageOf = ({ code, message }: ParsedServerError) => textOf('ERROR', code) ?? message

/** Shows the server's errors for the head beside its fields as soon as they arrive, not only after a save. */
export function useRefusedFields(entity: EntityType) {
  const { setError } = useFormContext()
  const refusal = useDraft(({ refusals }) => refusals.get(''))
  useEffect(() => {
    for (const error of parsed(refusal, entity)) {
      const field = fieldOfError(entity, error)
      if (field) setError(field, { type: SERVER_ERROR, message: messageOf(error) })
    }
  }, [refusal, entity, setError])
}

/** The server's errors for a row as one text. */
export const refusalText = (error: unknown, entity: EntityType) => parsed(error, entity).map(messageOf).join(' ')

export const useSaveDocument = (mask: MaskConfig, form: FormDefinition) => useSaveCopy(mask, form, 'attachements')

/** Saves the copy to its record, or to a new one, and tells the rest of the program about the change. */
export function useSaveCopy(
  { isCreateMode }: MaskConfig,
  form: FormDefinition,
  nameOfFiles: 'attachements' | 'receipts',
) {
  const { draft } = useDraftHolder()
  const files = use(AttachmentsContext)
  const { change } = useEntityEventsContext()
  return async (): Promise<FormSaveResult> => {
    if (!draft) return { failed: { error: new Error('Somebody else holds the record.'), errors: [] } }
    const changed = files && attachmentsRelation(files, form)
    try {
      const saved = await change(draft.save({ ...(changed && { [nameOfFiles]: changed }) }), (saved) => ({
        type: 'upsert',
        entity: form.entity,
        data: saved,
        isNew: isCreateMode,
      }))
      return { saved, goesOn: draft.isDirty }
    } catch (error) {
      return { failed: { error: error as Error, errors: parsed(error, form.entity) } }
    }
  }
}
