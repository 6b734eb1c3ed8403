import { createContext, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { textOf } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { FormDefinition } from '../record/form.ts'
import type { FormValues } from '../record/values.ts'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { createRecordEditor, type Fields, type RecordEditor, type Steps } from './recordEditor.ts'

/** The editor of the form around. */
export const RecordEditorContext = createContext<RecordEditor | undefined>(undefined)

/** Whether a save is on its way: that of the form around, or of the given editor. */
export function useIsSaving(given?: RecordEditor) {
  const around = use(RecordEditorContext)
  const editor = given ?? around
  return useSyncExternalStore(editor?.subscribe ?? neverChanges, () => !!editor?.isBusy())
}
const neverChanges = () => () => {}

/**
 * Edits a record in a form of the library. `record` is the stored one as it is now; without it only a save changes what
 * counts as stored.
 */
export function useRecordEditor(
  form: UseFormReturn<FormValues>,
  record: FormValues | undefined,
  steps: Partial<Steps> & Pick<Steps, 'send'>,
  place?: Parameters<typeof createRecordEditor>[3],
): RecordEditor {
  const latest = useLatest({ arrive: inlinePicturesArrived, explain: reasonsByField(), ...steps })
  const [editor] = useState(() =>
    createRecordEditor(record ?? form.getValues(), fieldsIn(form), () => latest.current, place),
  )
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
  useLayoutEffect(() => editor.takeUp(), [editor])
  // In a later effect the user could have typed on, and the record drawn before would undo that for a moment.
  useLayoutEffect(() => {
    if (record) editor.follow(record)
  }, [editor, record])
  return editor
}

/** What the server says about one field stands beside it; the user has read the rest in a message. */
export const reasonsByField =
  (fieldOf?: FormDefinition['fieldOfError']): Steps['explain'] =>
  ({ failed }) =>
    Object.fromEntries(
      (failed?.errors ?? []).flatMap((error) => {
        const field = fieldOf?.(error) ?? error.property
        return field ? [[field, textOf('ERROR', error.code) ?? error.message]] : []
      }),
    )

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
