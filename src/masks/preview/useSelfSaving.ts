import {
  createContext,
  type FocusEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useSyncExternalStore,
} from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { closeNotice, notify, notifyOnce } from '../../core/notify.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useMostAtOnce } from '../../data/permissions.ts'
import type { AnyShape } from '../../data/request.ts'
import { type RelationInput, useDataMutation } from '../../data/save.ts'
import { type TextKey, t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import type { EntityType } from '../../model/index.ts'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import type { FieldEffects } from '../record/fieldEffects.ts'
import { inseparableIn } from '../record/linkedRecords.ts'
import type { FormValues } from '../record/values.ts'
import type { RecordEditor } from '../saving/recordEditor.ts'
import { useEditorPlace, useRecordEditor } from '../saving/useRecordEditor.ts'
import { useRetries } from '../saving/useRetries.ts'
import { commonValues } from './commonValues.ts'
import { tellGone } from './unsentChanges.tsx'
import { useFreshLock } from './useFreshLock.ts'
import { useRestoredTexts } from './useRestoredTexts.ts'

export interface SavingRules {
  /** The lists that are sent for a record in addition to the changed fields. */
  relations?: (changes: FormValues, record: FormValues) => Record<string, RelationInput> | undefined
  /** Returns further values that a change sets in one of the records. */
  consequences?: (changes: FormValues, record: FormValues) => FormValues | undefined
  /** Returns why changes cannot be saved for one of the records, and the fields that cause it. */
  objection?: (changes: FormValues, record: FormValues) => { reason: TextKey; fields: string[] } | undefined
}

interface Options extends SavingRules {
  entity: EntityType
  records: readonly FormValues[]
  /** The number of selected records, which can be higher than that of the loaded ones. */
  selected: number
  fields: AnyShape
  /** The field that contains the record's title. */
  title: string
  form: UseFormReturn<FormValues>
  /** The values that all records share, as currently stored. */
  common: FormValues
  /** Reads the records that still exist. Rejects if the server does not answer. */
  read: () => Promise<FormValues[]>
  /** Receives each saved record. */
  onSaved: (record: FormValues) => void
  /** The colleague who is editing one of the records, according to the list. */
  holder?: { displayName: string } | null
  /** The preview is hidden. Its message comes from `useUnsentChanges`. */
  isSender?: boolean
  /** The key under which changes are kept that could not be saved. */
  place: string
  /** The effects of the form. */
  effects: FieldEffects
  /** Called after the user has left the preview and its changes have been sent or refused. */
  onLeft: () => void
}

/** Props for the elements that contain the fields. */
export interface EditEvents {
  'data-self-saving': true
  onFocus: (event: FocusEvent) => void
  onInput: () => void
  onBlur: () => void
  /** Tells the user why a field cannot be edited. */
  onClick?: (event: MouseEvent) => void
}

export const EditEventsContext = createContext<EditEvents | undefined>(undefined)

/**
 * Saves choices immediately, and typed text when the user leaves the field. The records are locked while the focus is
 * in a field and until its change is saved.
 */
export function useSelfSaving({
  entity,
  records,
  selected,
  fields,
  title,
  form,
  common,
  read,
  onSaved,
  holder,
  isSender,
  place,
  effects,
  onLeft,
  relations,
  consequences,
  objection,
}: Options): EditEvents {
  const ids = records.map(({ id }) => id)
  const [upsert] = useDataMutation({ untyped: true, entity, responseData: fields })
  const mayChange = useMayChange(selected)
  const focus = useRef({ isInside: false, isLeft: false })
  /** The number of saves in the queue. */
  const waiting = useRef(0)
  /** The ids of deleted records, as of the last reading. */
  const gone = useRef<readonly unknown[]>([])
  const remaining = () => records.filter(({ id }) => !gone.current.includes(id))
  const lock = useFreshLock({
    entity,
    ids,
    read: async () => {
      const newest = await read()
      gone.current = ids.filter((id) => !newest.some((one) => String(one.id) === String(id)))
      if (!gone.current.length) editor.follow(commonValues(newest))
    },
    settled: () => editor.settled(),
  })

  const editorPlace = useEditorPlace(place)
  const editor: RecordEditor = useRecordEditor(
    form,
    common,
    {
      onTyped: () => !isTyping() && void saveTyped(),
      // The focus stays in the field while the user works in another window.
      writing: () =>
        focus.current.isInside && isWriting() && document.hasFocus() ? fieldOf(document.activeElement!) : undefined,
      holder: async () => {
        lock.take(editor.isWaiting())
        // The list receives a colleague's lock immediately, this lock only with its next renewal, every 10 s.
        return holder ? { locked: true, user: holder } : lock.holder()
      },
      confirm: async ({ changes }) => {
        // The newest version already contains them, for example because only the answer to an earlier save was lost.
        if (isEqual(changes, {})) return { discard: [] }
        if (remaining().length) {
          const [first, ...others] = remaining().flatMap((record) => objection?.(changes, record) ?? [])
          if (first) {
            notify({ text: t(first.reason), variant: 'error' })
            return { discard: [first, ...others].flatMap(({ fields }) => fields) }
          }
          if (!(await mayChange(changes))) return { discard: Object.keys(changes) }
          // A colleague may have deleted one of several records while the user was being asked.
          if (records.length > 1) await lock.holder()
          if (remaining().length) return 'send'
        }
        tellGone(changes)
        return { discard: Object.keys(changes) }
      },
      send: async ({ changes }) => {
        const changed = remaining()
        const inputs = changed.map((record) => {
          const all = { ...changes, ...consequences?.(changes, record) }
          return { input: { ...all, id: record.id }, lists: relations?.(all, record) }
        })
        const results = await Promise.all(inputs.map(({ input, lists }) => upsert(input, { relations: lists })))
        for (const { saved } of results) if (saved) onSaved(saved)
        const failed = results.find(({ failed }) => failed)
        const refused = changed.filter((_, index) => results[index]!.failed)
        const saved = changed.length - refused.length
        const missing = records.filter((record) => !changed.includes(record))
        const names = (some: readonly FormValues[]) => some.map((record) => record[title]).join(', ')
        if (failed && saved)
          notify({ text: t('ALERTS.EDIT.PARTLY', { saved, refused: names(refused) }), variant: 'error' })
        if (missing.length && saved)
          notify({ text: t('ALERTS.EDIT.PARTLY_GONE', { saved, gone: names(missing) }), variant: 'error' })
        return failed ?? { saved: { ...commonValues(results.map(({ saved }) => saved!)), id: common.id } }
      },
    },
    {
      hasSaveButton: false,
      place: editorPlace,
      effects,
      inseparable: inseparableIn(fields),
    },
  )

  const { change } = useEntityEventsContext()
  /** Counts as a change from its beginning, so that a form that is opened meanwhile does not show the old values. */
  const saveTyped = async () => {
    waiting.current += 1
    await change(editor.saveTyped(), () => undefined)
    waiting.current -= 1
    letGo()
  }
  const letGo = () => {
    const { isInside, isLeft } = focus.current
    // Keeps the lock request while changes wait for a colleague's lock.
    if (lock.isHeld() && !isInside && !waiting.current && (isLeft || !editor.isWaiting())) lock.release()
  }
  // A preview of the same record that has closed since may have started the save that took this lock.
  const onChanged = useEffectEvent(() => editor.isBusy() || letGo())
  useEffect(() => editor.subscribe(() => onChanged()), [editor])
  /** Sends refused changes again as soon as possible, even if the user does not return to them. */
  const retry = async () => {
    await change(editor.retry(), () => undefined)
    // The user may have returned meanwhile.
    if (!focus.current.isInside) await saveTyped()
  }
  const isUnanswered = useRetries(editor, retry)
  useEffect(() => {
    if (!isUnanswered || isSender) return
    const key = notifyOnce({ text: t('MASK.SAVED_LATER'), variant: 'info', autoHideDuration: null })
    return () => closeNotice(key)
  }, [isUnanswered, isSender])
  const isContested = useSyncExternalStore(editor.subscribe, editor.isContested)
  // The title has no room for the reason, and phones have no tooltips.
  useEffect(() => {
    if (!isContested || isSender) return
    const text = `${t('MASK.RECORD_CHANGED')} | ${t('MASK.RECORD_CHANGED_HINT')}`
    const key = notifyOnce({ text, variant: 'error', autoHideDuration: null })
    return () => closeNotice(key)
  }, [isContested, isSender])
  const isFree = !holder && !lock.locked
  const onLock = useEffectEvent(() => {
    if (isFree && (lock.isHeld() || editor.isWaiting())) return void retry()
    // Disabled fields send no blur event when the user leaves them.
    if (!isTyping()) focus.current.isInside = false
    void saveTyped()
  })
  useEffect(() => onLock(), [isFree])

  const leave = () => {
    focus.current.isInside = false
    return saveTyped()
  }
  // Also saves when the user selects another record while typing.
  const onUnmount = useEffectEvent(() => {
    focus.current.isLeft = true
    void leave().then(onLeft)
  })
  useEffect(() => () => onUnmount(), [])

  // A choice that was still on its way arrives when the user is already in the next field.
  const isChoiceComing = useOpenEntryState() === 'coming'
  const onArrived = useEffectEvent(() => void saveTyped())
  useEffect(() => (isChoiceComing ? () => onArrived() : undefined), [isChoiceComing])

  useRestoredTexts(editorPlace, form, common, saveTyped)

  // Browsers fire no blur event when Back removes the field. Then a date without a year would not be completed.
  useEffect(() => {
    const leaveField = () => isTyping() && (document.activeElement as HTMLElement).blur()
    window.addEventListener('popstate', leaveField, { capture: true })
    return () => window.removeEventListener('popstate', leaveField, { capture: true })
  }, [])

  const within = useFocusWithin({
    onEnter: () => {
      editor.comeBack()
      focus.current.isInside = true
      lock.take(editor.isWaiting())
    },
    onLeave: () => void leave(),
  })
  return {
    'data-self-saving': true,
    onFocus: ({ target, relatedTarget }) => {
      if (!changesSomething(target, relatedTarget)) return within.onBlur()
      within.onFocus()
      editor.comeBack(fieldOf(target))
    },
    onInput: within.onFocus,
    onBlur: () => {
      void saveTyped()
      within.onBlur()
    },
  }
}

/**
 * Whether the focus means that the user edits the record. A link, or the focus that a closing picker returns to its
 * field, must not lock the record for colleagues. The toolbar of a text editor belongs to editing.
 */
function changesSomething(target: Element, before: Element | null) {
  if (target.matches('[data-self-saving] :is(a, button)')) return !!target.closest('[role=toolbar]')
  const isBack = target.closest('[data-self-saving]') && !before?.closest('[data-self-saving]')
  return !isBack || !before?.closest('[role=dialog]')
}

/** The name of the field that contains an element. */
const fieldOf = (element: Element) =>
  (element as Partial<HTMLInputElement>).name || element.closest<HTMLElement>('[data-field]')?.dataset.field

/** The search fields of pickers do not count, because they are outside the preview. */
const isTyping = () =>
  !!document.activeElement?.matches(
    ':is(input, textarea, [contenteditable=true]):not(:disabled):is([data-self-saving], [data-self-saving] *)',
  )

/**
 * Dates, whose inputs have no name, do not count: after a choice in the calendar, their field has the focus again before
 * the date is saved.
 */
const isWriting = () => isTyping() && !document.activeElement!.matches('input:not([name])')

/** Asks before several records are changed, and refuses too many. */
function useMayChange(count: number) {
  const { confirm, alert } = useDialogs()
  const limit = useMostAtOnce()
  /** The changes that the user has confirmed. They are not confirmed again when they are sent again after a failure. */
  const agreed = useRef<FormValues>(undefined)
  return async (changes: FormValues) => {
    if (count > limit) {
      await alert({ title: t('ALERTS.EDIT.NOT_ALLOWED'), description: t('ALERTS.EDIT.MAX_WARNING', { count: limit }) })
      return false
    }
    if (count === 1 || isEqual(changes, agreed.current)) return true
    const isAgreed = await confirm({
      title: t('ALERTS.EDIT.MULTIPLE_TITLE'),
      description: t('ALERTS.EDIT.MULTIPLE_WARNING', { count }),
      confirmLabel: t('ALERTS.BTN_OK'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    })
    agreed.current = isAgreed ? changes : undefined
    return isAgreed
  }
}
