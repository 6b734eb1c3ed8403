import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { use, useCallback, useEffect } from 'react'
import { useFormContext } from 'react-hook-form'
import { notifyOnce } from '../../core/notify.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { type ParsedServerError, ServerErrors } from '../../data/serverErrors.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { attachmentsRelation } from '../../masks/files/attachments.tsx'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import { type FormError, listErrors, SERVER_ERROR } from '../../masks/saving/formErrors.ts'
import type { EntityType } from '../../model/index.ts'
import { descriptionOf } from '../../model/kinds.ts'
import { useDraft, useDraftHolder } from './draft.tsx'
import { isUnanswered, type Refused } from './draftCopy.ts'

const parsed = (error: unknown, kind: EntityType): ParsedServerError[] =>
  CombinedGraphQLErrors.is(error) ? ServerErrors.parseErrors(error.errors, kind) : []

/** Contracts have a number field of their own, but the server's errors call it `number`. */
export const fieldOfError = (entity: EntityType, { property }: ParsedServerError) =>
  (property === 'number' && descriptionOf(entity)?.number) || property

const messageOf = ({ code, message }: ParsedServerError) => textOf('ERROR', code) ?? message

/** The server's reason for refusing a change. */
export const refusalText = ({ error }: Refused, entity: EntityType) =>
  parsed(error, entity).map(messageOf).join(' ') || t('ERP.CHANGE_NOT_STORED')

/** The messages by field. If the server names no field, all fields that were sent get its reason. */
function refusedFields(refusal: Refused, entity: EntityType) {
  const named = parsed(refusal.error, entity).flatMap((error) => {
    const field = fieldOfError(entity, error)
    return field ? [[field, messageOf(error)] as const] : []
  })
  if (named.length || refusal.change.kind !== 'head') return named
  const { customFieldList = [], ...values } = refusal.change.values
  const sent = [
    // Of picked records only the ids are sent.
    ...Object.keys(values).filter((name) => !isRecord(values[name])),
    ...customFieldList.map(({ key }: AnyRecord) => `_customFields.${key}`),
  ]
  return sent.map((field) => [field, refusalText(refusal, entity)] as const)
}
const isRecord = (value: unknown) => !!value && typeof value === 'object'

/**
 * Shows refused changes as soon as the server has answered, not only after a save. Those of rows are shown in the rows,
 * and count as one error of the field `rows`, so that their tab shows a badge.
 */
export function useRefusedFields(entity: EntityType, rows: string) {
  const { setError, getErrors, clearErrors } = useFormContext()
  const refusal = useDraft(({ refusals }) => refusals.get(''))
  const hasRefusedRows = useDraft(({ refusals }) => [...refusals.keys()].some(Boolean))
  const mark = useCallback(
    (errors: readonly (readonly [field: string, message: string])[]) => {
      const marked = listErrors(getErrors()).map(({ name }) => name)
      const added = errors.filter(([field]) => !marked.includes(field))
      for (const [field, message] of added) setError(field, { type: SERVER_ERROR, message })
      return () => {
        const isAdded = ({ name, type }: FormError) => type === SERVER_ERROR && added.some(([field]) => field === name)
        const left = listErrors(getErrors()).filter(isAdded)
        if (left.length) clearErrors(left.map(({ name }) => name))
      }
    },
    [setError, getErrors, clearErrors],
  )
  useEffect(() => (refusal ? mark(refusedFields(refusal, entity)) : undefined), [refusal, entity, mark])
  useEffect(
    () => (hasRefusedRows ? mark([[rows, t('ERP.CHANGE_NOT_STORED')]]) : undefined),
    [hasRefusedRows, rows, mark],
  )
}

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
      // Refused fields and rows show the reason themselves.
      if (isUnanswered(error))
        notifyOnce({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error: error as Error })
      return { failed: { error: error as Error, errors: parsed(error, form.entity) } }
    }
  }
}
