import { createContext, use, useEffect, useState, useSyncExternalStore } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import type { ParsedServerError } from '../../data/serverErrors.ts'
import { textOf } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { FormValues } from '../record/values.ts'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { createRecordEditor, type Fields, type RecordEditor, type Refusal, type Steps } from './recordEditor.ts'

/** The editor of the form around. */
export const RecordEditorContext = createContext<RecordEditor | undefined>(undefined)

/** Whether a save is on its way: that of the form around, or of the given editor. */
export function useIsSaving(given?: RecordEditor) {
  const around = use(RecordEditorContext)
  const editor = given ?? around
  return useSyncExternalStore(editor?.subscribe ?? neverChanges, () => !!editor?.isBusy())
}
const neverChanges = () => () => {}

/** Edits a record in a form of the library. What `steps` does not say is done as in any small form. */
export function useRecordEditor(
  form: UseFormReturn<FormValues>,
  stored: FormValues,
  steps: Partial<Steps> & Pick<Steps, 'send'>,
  place?: Parameters<typeof createRecordEditor>[3],
) {
  const latest = useLatest({ ...usual, ...steps })
  const [editor] = useState(() => createRecordEditor(stored, fieldsIn(form), () => latest.current, place))
  const { subscribe } = form
  useEffect(
    () =>
      subscribe({
        formState: { values: true },
        // What the program fills in by itself has no type.
        callback: ({ type }) => type === 'change' && editor.typed(),
      }),
    [subscribe, editor],
  )
  return editor
}

const usual: Omit<Steps, 'send'> = {
  arrive: inlinePicturesArrived,
  holder: async () => ({ locked: false }),
  confirm: async () => 'send',
  explain: (refusal) => reasonsOf(refusal),
  onSaved: () => {},
}

/** What the server says about one field stands beside it; the user has read the rest in a message. */
export function reasonsOf(
  refusal: Refusal,
  fieldOf: (error: ParsedServerError) => string | undefined = () => undefined,
) {
  const errors = refusal.why === 'failed' ? refusal.failed.errors : []
  return Object.fromEntries(
    errors.flatMap((error) => {
      const field = fieldOf(error) ?? error.property
      return field ? [[field, textOf('ERROR', error.code) ?? error.message]] : []
    }),
  )
}

/** A form of the library, as an editor uses it. */
export function fieldsIn(form: UseFormReturn<FormValues>): Fields {
  const mark: Fields['mark'] = (reasons) => {
    const marked = listErrors(form.getErrors()).filter(({ type }) => type === SERVER_ERROR)
    form.clearErrors(marked.map(({ name }) => name))
    for (const [field, message] of Object.entries(reasons)) form.setError(field, { type: SERVER_ERROR, message })
  }
  return {
    getValues: () => form.getValues(),
    set: (values) => form.setValues(values),
    setStored: (stored) => form.resetDefaultValues(stored),
    check: async () => {
      // A refusal does not prevent another attempt.
      mark({})
      let valid: FormValues | undefined
      await form.handleSubmit((values) => {
        valid = values
      })()
      return valid
    },
    mark,
  }
}
