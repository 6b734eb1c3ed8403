import { createContext, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { type UseFormReturn, useForm } from 'react-hook-form'
import { useLatest } from '../../lib/useLatest.ts'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import type { FormValues } from '../record/values.ts'
import { createRecordEditor, type EditorOptions, type RecordEditor, type Steps } from './recordEditor.ts'
import { pick } from './versions.ts'

/** The editor of the surrounding form. */
export const RecordEditorContext = createContext<RecordEditor | undefined>(undefined)

/** Whether the surrounding form or the given editor is saving. */
export function useIsSaving(given?: RecordEditor) {
  const around = use(RecordEditorContext)
  const editor = given ?? around
  return useSyncExternalStore(editor?.subscribe ?? neverChanges, () => !!editor?.isBusy())
}
/** Whether the user has typed during the running save of the surrounding form, so that another save can follow it. */
export function useIsOvertaken() {
  const editor = use(RecordEditorContext)
  return useSyncExternalStore(editor?.subscribe ?? neverChanges, () => !!editor?.isOvertaken())
}
export const useIsPerhapsStored = ({ subscribe, isPerhapsStored }: RecordEditor) =>
  useSyncExternalStore(subscribe, isPerhapsStored)
const neverChanges = () => () => {}

/**
 * Where the editor of a preview's records is kept while it has unsaved changes, and where a second preview of the same
 * records finds it.
 */
export function useEditorPlace(place: string) {
  const { get, keep } = useInputKeeper<RecordEditor>(place)
  const open = useInputKeeper<RecordEditor>(`open ${place}`)
  const texts = useInputKeeper<UnsavedTexts>(`texts of ${place}`, true)
  return {
    get,
    keep: (editor?: RecordEditor) => {
      keep(editor)
      texts.keep(editor && textsIn(editor))
    },
    open,
    texts,
  }
}

/** Texts that were not saved when the browser closed, and the stored ones that they replace. */
interface UnsavedTexts {
  /** All texts in one, for messages. */
  text: string
  typed: FormValues
  before: FormValues
}

/** Other changes are not kept if the browser closes: they can belong together, and new list entries could double. */
function textsIn(editor: RecordEditor): UnsavedTexts | undefined {
  const typed = editor.unsaved()
  const values = Object.values(typed)
  if (!values.length || !values.every((value) => typeof value === 'string')) return undefined
  return { text: values.join(' | '), typed, before: pick(editor.getState().stored, (name) => name in typed) }
}

/**
 * Returns the form of a record without a save button. It still contains the changes that were not stored when the user
 * left it.
 */
export function useKeptForm(place: string, record: FormValues) {
  const { get, open } = useEditorPlace(place)
  const [kept] = useState(() => get() ?? open.get())
  return useForm<FormValues>(kept ? { formControl: kept.form } : { defaultValues: record })
}

interface Options extends EditorOptions {
  place?: Pick<ReturnType<typeof useEditorPlace>, 'get' | 'keep'> &
    Partial<Pick<ReturnType<typeof useEditorPlace>, 'open'>>
}

/**
 * Connects a record editor with a form of the library. `record` is the currently stored record. Without it the stored
 * values only change with a save. The options of the first render apply.
 */
export function useRecordEditor(
  form: UseFormReturn<FormValues>,
  record: FormValues | undefined,
  steps: Steps,
  options: Options = {},
): RecordEditor {
  const latest = useLatest(steps)
  const { get, open } = options.place ?? {}
  const [editor] = useState(
    () => get?.() ?? open?.get() ?? createRecordEditor(record ?? form.getValues(), form, () => latest.current, options),
  )
  const { subscribe } = form
  useEffect(
    () =>
      subscribe({
        formState: { values: true },
        // Changes by the program have no type.
        callback: ({ type, name }) => type === 'change' && editor.typed(name),
      }),
    [subscribe, editor],
  )
  useLayoutEffect(() => {
    const close = editor.show(() => latest.current)
    open?.keep(editor, false)
    return () => {
      if (!close()) open?.keep(undefined)
    }
  }, [editor, latest, open])
  // A layout effect: in a later effect the user could have typed more, and the older values would undo it for a moment.
  useLayoutEffect(() => {
    if (record) editor.follow(record)
  }, [editor, record])
  return editor
}
