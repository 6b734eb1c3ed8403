import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { use } from 'react'
import { useEntityEventsContext } from '../../data/events.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import { type ParsedServerError, ServerErrors } from '../../data/serverErrors.ts'
import { textOf } from '../../i18n/texts.ts'
import { attachmentsRelation } from '../../masks/attachments.tsx'
import type { FormDefinition, FormSaveResult } from '../../masks/form.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { type DocumentKind, kindRules } from './documentKinds.ts'
import { useDraftCopy } from './draft.tsx'

const parsed = (error: unknown, kind: DocumentKind): ParsedServerError[] =>
  CombinedGraphQLErrors.is(error) ? ServerErrors.parseErrors(error.errors, kind) : []

/** A contract has a number of its own, which the server calls by the common name. */
export const fieldOfError = (kind: DocumentKind, { property }: ParsedServerError) =>
  property === 'number' ? kindRules[kind].number : property

/** What the server said, and beside which field it belongs. */
export const errorsOf = (error: unknown, kind: DocumentKind) =>
  parsed(error, kind).map((one) => ({
    field: fieldOfError(kind, one),
    message: textOf('ERROR', one.code) ?? one.message,
  }))

/** Stores the copy in the document that it was made of, or in a new one; whoever shows it hears of that. */
export function useSaveDocument(_mask: MaskConfig, form: FormDefinition) {
  const { kind, draft } = useDraftCopy()
  const files = use(AttachmentsContext)
  const { change } = useEntityEventsContext()
  return async (): Promise<FormSaveResult> => {
    if (!draft) return { failed: { error: new Error('Somebody else holds the document.'), errors: [] } }
    const isNew = !draft.stored.id
    const attachements = files && attachmentsRelation(files, form)
    try {
      const saved = await change(draft.save({ ...(attachements && { attachements }) }), (saved) => ({
        type: 'upsert',
        entity: kind,
        data: saved,
        isNew,
      }))
      return { saved, goesOn: draft.isDirty }
    } catch (error) {
      return { failed: { error: error as Error, errors: parsed(error, kind) } }
    }
  }
}
