import { createContext, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { FormValues } from '../record/values.ts'
import { createRecordEditor, type RecordEditor, type Steps } from './recordEditor.ts'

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
  const latest = useLatest({ arrive: inlinePicturesArrived, ...steps })
  const [editor] = useState(() => createRecordEditor(record ?? form.getValues(), form, () => latest.current, place))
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
