import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { use, useEffect } from 'react'
import { flushSync } from 'react-dom'
import { useFormContext } from 'react-hook-form'
import { notifyOnce } from '../../core/notify.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { type ParsedServerError, ServerErrors } from '../../data/serverErrors.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { attachmentsRelation } from '../../masks/files/attachments.tsx'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import { listErrors, SERVER_ERROR } from '../../masks/saving/formErrors.ts'
import type { EntityType } from '../../model/index.ts'
import { descriptionOf } from '../../model/kinds.ts'
import { useDraftContext, useDraftValue } from './DraftContext.tsx'
import { isUnanswered, type Refused } from './draft.ts'
import { NotSent } from './draftChanges.ts'

const parsed = (error: unknown, kind: EntityType): ParsedServerError[] =>
  CombinedGraphQLErrors.is(error) ? ServerErrors.parseErrors(error.errors, kind) : []

/** Contracts have a number field of their own, but the server's errors call it `number`. */
export const fieldOfError = (entity: EntityType, { property }: ParsedServerError) =>
  (property === 'number' && descriptionOf(entity)?.number) || property

const messageOf = ({ code, message }: ParsedServerError) => textOf('ERROR', code) ?? message

/** The server's reason for refusing a change. */
export const refusalText = ({ error }: Refused, entity: EntityType) =>
  error instanceof NotSent
    ? error.message
    : parsed(error, entity).map(messageOf).join(' ') || t('ERP.CHANGE_NOT_STORED')

/** The rows are a field of the form, so that their tab shows how many of them the server refuses. */
export const rowsFieldOf = (entity: EntityType) => (entity === 'inboundInvoice' ? 'buchungen' : 'positionList')

/**
 * The server's reasons by field. If it names no field, all fields that were sent get its reason. Refused rows show their
 * reasons themselves.
 */
function refusedFields(refusals: ReadonlyMap<string, Refused>, entity: EntityType): [field: string, reason: string][] {
  const head = refusals.get('')
  const rows = [...refusals.keys()].filter(Boolean)
  return [
    ...(head ? refusedHeadFields(head, entity) : []),
    ...rows.map((_, index): [string, string] => [`${rowsFieldOf(entity)}.${index}`, t('ERP.CHANGE_NOT_STORED')]),
  ]
}

function refusedHeadFields(refusal: Refused, entity: EntityType): [string, string][] {
  const named = parsed(refusal.error, entity).flatMap((error): [string, string][] => {
    const field = fieldOfError(entity, error)
    return field ? [[field, messageOf(error)]] : []
  })
  if (named.length || refusal.change.kind !== 'head') return named
  const { customFieldList = [], ...values } = refusal.change.values
  const sent = [
    // Of picked records only the ids are sent.
    ...Object.keys(values).filter((name) => !isRecord(values[name])),
    ...customFieldList.map(({ key }: AnyRecord) => `_customFields.${key}`),
  ]
  return sent.map((field) => [field, refusalText(refusal, entity)])
}
const isRecord = (value: unknown) => !!value && typeof value === 'object'

/** Shows refused changes beside their fields as soon as the server has answered, not only after a save. */
export function useRefusedFields(entity: EntityType) {
  const { setError, getErrors, clearErrors } = useFormContext()
  const refusals = useDraftValue(({ refusals }) => refusals)
  useEffect(() => {
    if (!refusals?.size) return
    const marks = new Map(refusedFields(refusals, entity))
    const markedAs = (isOfServer: boolean) =>
      listErrors(getErrors()).flatMap(({ name, type }) => ((type === SERVER_ERROR) === isOfServer ? name : []))
    // The form's own messages are more precise.
    const own = markedAs(false)
    for (const [field, message] of marks) if (!own.includes(field)) setError(field, { type: SERVER_ERROR, message })
    return () => clearErrors(markedAs(true).filter((name) => marks.has(name)))
  }, [refusals, entity, setError, getErrors, clearErrors])
}

export const useSaveDocument = (mask: MaskConfig, form: FormDefinition) => useSaveDraft(mask, form, 'attachements')

/** Saves the draft to its record, or to a new one, and tells the rest of the program about the change. */
export function useSaveDraft(
  { isCreateMode }: MaskConfig,
  form: FormDefinition,
  nameOfFiles: 'attachements' | 'receipts',
) {
  const { draft } = useDraftContext()
  const latestFiles = useLatest(use(AttachmentsContext))
  const { change } = useEntityEventsContext()
  return async (): Promise<FormSaveResult> => {
    if (!draft) return { failed: { error: new Error('Somebody else holds the record.'), errors: [] } }
    try {
      // The files may be stored already, although the last save was not answered.
      await draft.settle()
      const files = latestFiles.current
      const changed = files && attachmentsRelation(files, form)
      const saved = await change(
        draft.save({ ...(changed && { [nameOfFiles]: changed }) }, () => flushSync(() => files?.resetChanges())),
        (saved) => ({
          type: 'upsert',
          entity: form.entity,
          data: saved,
          isNew: isCreateMode,
        }),
      )
      return { saved, goesOn: draft.isDirty }
    } catch (error) {
      // Refused fields and rows show the reason themselves. The notice that changes wait for the server is not enough:
      // it closes as soon as they are sent, but the save is not repeated.
      if (isUnanswered(error))
        notifyOnce({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error: error as Error })
      const refused = refusedFields(draft.refusals, form.entity).map(([property, message]) => ({ property, message }))
      return { failed: { error: error as Error, errors: refused.length ? refused : parsed(error, form.entity) } }
    }
  }
}
