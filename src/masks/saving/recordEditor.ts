import type { UseFormReturn } from 'react-hook-form'
import type { SaveFailure } from '../../data/save.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import type { useWordKeeper } from '../../ui/stack/leaving.ts'
import type { FormChange, FormDefinition, FormSaveResult } from '../record/form.ts'
import { decidedWith } from '../record/linkedRecords.ts'
import { isRecordList, mergeLists } from '../record/lists.ts'
import { changedFields, type FormValues, isSelected, pickSelectedFields } from '../record/values.ts'
import { listErrors, SERVER_ERROR } from './formErrors.ts'

/** `finished`: the last save has stored everything. `refused`: it has stored nothing, and the fields keep what was typed. */
type Phase = 'idle' | 'waiting for defaults' | 'asking' | 'sending' | 'finished' | 'refused'

/** Holds the values that the user sees, and what is wrong with them. It needs no screen. */
type Form = Pick<
  UseFormReturn<FormValues>,
  'getValues' | 'setValues' | 'resetDefaultValues' | 'handleSubmit' | 'getErrors' | 'setError' | 'clearErrors'
>

/** `changes` are the values that differ from the stored ones, without the id. */
type Change = Pick<FormChange, 'values' | 'stored'> & { changes: FormValues }

interface SaveOptions {
  /** Goes on with the saved record in place of closing the form. */
  stay?: boolean
  /** Saves what is typed during the save, too: another view is about to replace the form. */
  all?: boolean
  /** What is done with the saved record before the form closes, such as sending it; false keeps the form open. */
  finish?: (saved: FormValues) => Promise<boolean>
  /** Where the form leads after the save, in place of closing. It stays open when the user has typed on. */
  leave?: (saved: FormValues) => void
}

/** What happens on the way of a save, in this order. */
export interface Steps {
  onTyped?: () => void
  /** Waits for defaults and pictures; false when some did not arrive. */
  arrive: () => Promise<boolean>
  /** Says whether somebody else holds the record; nothing when the server does not answer. */
  holder?: () => Promise<{ locked: boolean; user?: { displayName: string } | null } | undefined>
  /** Asks the user. `discard` takes the change back. */
  confirm?: (change: Change) => Promise<'send' | 'edit' | 'discard'>
  send: (change: Change) => Promise<FormSaveResult>
  fieldOfError?: FormDefinition['fieldOfError']
  /** `left`: the user is gone. `open`: more was typed, or `finish` keeps the form open. */
  onSaved?: (saved: FormValues, options: SaveOptions, outcome: 'finished' | 'open' | 'left') => void
}

/** What is typed and not stored, and why not. */
export interface Words {
  changes: FormValues
  refused?: Refusal
}
interface Refusal {
  /** `held` by somebody else; `unknown` by whom; `contested`: a colleague has changed the same fields meanwhile. */
  why: 'failed' | 'held' | 'unknown' | 'contested'
  /** By field. */
  reasons: Record<string, string>
  /** What was refused. Missing once the user has come back to it: then the next save sends it again. */
  changes?: FormValues
}

export type RecordEditor = ReturnType<typeof createRecordEditor>

/**
 * Owns a record that is being edited: its stored values, what was typed, and what is on its way. Forms, previews and
 * dialogs report what happens and draw its state. `steps` is read at each step: the screen changes while a save waits.
 * In its `place` the user finds what was typed after leaving the record.
 */
export function createRecordEditor(
  opened: FormValues,
  form: Form,
  steps: () => Steps,
  place?: ReturnType<typeof useWordKeeper<Words>>,
) {
  const { subscribe, tell } = createListeners()
  let state = { phase: 'idle' as Phase, stored: opened, contested: [] as readonly string[] }
  const change = (next: Partial<typeof state>) => {
    state = { ...state, ...next }
    tell()
  }
  let refused: Refusal | undefined
  let latest = opened
  let typings = 0
  let isGivenUp = false
  let running: Promise<FormValues | undefined> | undefined
  const inTurn = serialQueue()

  const changesIn = (values: FormValues) => {
    const { id: _, ...changes } = pickSelectedFields(values, changedFields(values, state.stored))
    return changes
  }
  const unsaved = () => changesIn(form.getValues())
  const isChanged = () => isSelected(changedFields({ ...form.getValues(), id: state.stored.id }, state.stored))
  const keepWords = () => place?.keep(isChanged() ? { changes: unsaved(), refused } : undefined)
  const mark = (reasons: Refusal['reasons']) => {
    const marked = listErrors(form.getErrors()).filter(({ type }) => type === SERVER_ERROR)
    form.clearErrors(marked.map(({ name }) => name))
    for (const [field, message] of Object.entries(reasons)) form.setError(field, { type: SERVER_ERROR, message })
  }
  const isBusy = () => ['waiting for defaults', 'asking', 'sending'].includes(state.phase)

  /** Answers the saved record, or nothing. A second click joins the first: it must not create a second record. */
  function save(options: SaveOptions = {}) {
    if (running) return running
    isGivenUp = false
    running = saveAll(options).finally(() => {
      running = undefined
      if (isBusy()) change({ phase: 'idle' })
    })
    return running
  }

  async function saveAll(options: SaveOptions) {
    const isNew = state.stored.id == null
    let answer = await saveOnce(options)
    while (answer?.hasMore && options.all && !isNew) {
      // Once the screen is drawn, the files that have just been sent are no longer new.
      await new Promise((drawn) => setTimeout(drawn))
      answer = await saveOnce(options)
    }
    return answer?.saved
  }

  async function saveOnce(options: SaveOptions) {
    change({ phase: 'waiting for defaults' })
    if (!(await steps().arrive())) return change({ phase: 'refused' })
    const typedBefore = typings
    // A refusal does not prevent another attempt.
    mark({})
    let valid: FormValues | undefined
    await form.handleSubmit((checked) => {
      valid = checked
    })()
    if (!valid) return change({ phase: 'refused' })
    const values = valid
    const { stored } = state
    const changes = changesIn(values)

    change({ phase: 'asking' })
    const { holder = async () => ({ locked: false, user: null }) } = steps()
    const held = await holder()
    if (!held) return refuse('unknown', changes, t('MASK.LOCK_UNKNOWN'))
    if (held.locked)
      return refuse('held', changes, t('MASK.MASK_OPENED_BY', { userName: held.user?.displayName ?? '' }))
    const answer = await steps().confirm?.({ values, stored, changes })
    if (answer === 'discard') return discard()
    if (answer === 'edit' || isGivenUp) return change({ phase: 'idle' })

    change({ phase: 'sending' })
    const { saved, failed, left, goesOn } = await steps().send({ values, stored, changes })
    if (failed) {
      if (left) form.setValues(left)
      return refuse('failed', changes, failed.error.message, failed.errors)
    }
    const mayClose = !isGivenUp && ((await options.finish?.(saved)) ?? true)

    // A colleague's change may have arrived during the save: only what was sent is new.
    const sent = Object.keys(changedFields(values, stored)).map((name) => [name, values[name]])
    change({ stored: { ...state.stored, ...Object.fromEntries(sent), id: saved.id } })
    form.resetDefaultValues(state.stored)
    accept()
    // What the program has filled in during the save does not keep the form open.
    const isDone = mayClose && !goesOn && typings === typedBefore
    change({ phase: isDone ? 'finished' : 'idle' })
    steps().onSaved?.(saved, options, isGivenUp ? 'left' : isDone ? 'finished' : 'open')
    return { saved, hasMore: goesOn ?? isChanged() }
  }

  /** What the server says about one field stands beside it. Without a save button all that waits says why. */
  function refuse(why: Refusal['why'], changes: FormValues, reason: string, errors: SaveFailure['errors'] = []) {
    const reasons = Object.fromEntries(place ? Object.keys(changes).map((name) => [name, reason]) : [])
    for (const error of errors) {
      const field = steps().fieldOfError?.(error) ?? error.property
      if (field) reasons[field] = textOf('ERROR', error.code) ?? error.message
    }
    refused = { why, reasons, changes }
    mark(reasons)
    keepWords()
    change({ phase: 'refused' })
  }

  function accept() {
    if (refused) mark({})
    refused = undefined
    keepWords()
  }

  function discard() {
    form.setValues(Object.fromEntries(Object.keys(unsaved()).map((name) => [name, state.stored[name]])))
    accept()
    change({ phase: 'idle' })
  }

  /** For fields without a save button. What was refused waits until the user comes back to it. */
  const saveTyped = () =>
    inTurn(async () => {
      if (!isChanged()) accept()
      else if (!isEqual(unsaved(), refused?.changes)) await save()
    })
  const comeBack = () => {
    if (refused) refused = { ...refused, changes: undefined }
  }

  return {
    subscribe,
    getState: () => state,
    isBusy,
    save,
    saveTyped,
    comeBack,
    /** Sends what was refused as soon as there is hope, unless that would undo a colleague's change unasked. */
    retry: async () => {
      if (!refused?.changes) return
      if (state.contested.length) return refuse('contested', refused.changes, t('MASK.RECORD_CHANGED'))
      comeBack()
      await saveTyped()
    },
    /** Whether what was typed waits for somebody else to let go of the record. */
    isWaiting: () => refused?.why === 'held',
    /** The user has typed or chosen something. */
    typed: () => {
      typings += 1
      keepWords()
      steps().onTyped?.()
    },
    /** The user has left or discarded the form, which may still slide out: what is not sent yet stays unsent. */
    giveUp: () => {
      isGivenUp = true
    },
    /** Shows what the user had typed before leaving the record. */
    takeUp: () => {
      const words = place?.get()
      if (!words) return
      refused = words.refused
      form.setValues(words.changes)
      if (refused) mark(refused.reasons)
    },
    /** Goes on with a newer record; what the user has typed stays. */
    follow: (record: FormValues) => {
      if (latest === record) return
      // Late defaults of a new record are no change by a colleague.
      const isNew = state.stored.id == null
      latest = record
      const { values, stored, contested } = merge(form.getValues(), record, state.stored)
      form.setValues(values)
      form.resetDefaultValues(stored)
      state = { ...state, stored }
      if (place?.get()) keepWords()
      const typed = unsaved()
      const found = [...new Set([...state.contested.filter((name) => name in typed), ...(isNew ? [] : contested)])]
      if (!isEqual(found, state.contested)) change({ contested: found })
    },
  }
}

/**
 * Merges a newer record into the values of a form: only fields that the user has not touched since `before` change.
 * Answers what counts as stored from now on, and the fields that were changed on both sides.
 */
function merge(values: FormValues, record: FormValues, before: FormValues) {
  const { id: _, _customFields, ...typed } = pickSelectedFields(values, changedFields(values, before))
  for (const name of Object.keys(typed).flatMap((field) => decidedWith[field] ?? []))
    if (name in values) typed[name] = values[name]
  // Ids of picked records are in the form only.
  const stored = { ...before, ...record }
  const contested: string[] = []
  for (const [name, value] of Object.entries(typed)) {
    const [theirs, known] = [stored[name], before[name]]
    // What a new record did not hold was filled by its own save or by a default: that is no colleague.
    if (known === undefined || isEqual(theirs, known)) continue
    if (isRecordList(value) && isRecordList(theirs) && isRecordList(known)) {
      const { list, isContested } = mergeLists(value, theirs, known)
      typed[name] = list
      if (isContested) contested.push(name)
    } else if (!isEqual(theirs, value)) contested.push(name)
  }
  const custom = { ...stored._customFields, ..._customFields }
  return { values: { ...stored, ...typed, _customFields: custom }, stored, contested }
}
