import type { UseFormReturn } from 'react-hook-form'
import { isPassing } from '../../data/apiClient.tsx'
import type { SaveFailure } from '../../data/save.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import type { useInputKeeper } from '../../ui/stack/leaving.ts'
import type { FormChange, FormDefinition, FormSaveResult } from '../record/form.ts'
import { areTied } from '../record/linkedRecords.ts'
import { withStoredEntries } from '../record/recordLists.ts'
import { changedFields, type FormValues, isSelected, pickSelectedFields } from '../record/values.ts'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { type Base, contestedChanges, contestedFields, learn, merge, pick } from './versions.ts'

/**
 * `finished`: the last save has stored all changes. `refused`: it has stored nothing, and the fields keep the user's
 * values.
 */
type Phase = 'idle' | 'waiting for defaults' | 'asking' | 'sending' | 'finished' | 'refused'

/**
 * Contains the current values and their errors. The editor needs only these functions, so it works without a screen.
 */
type Form = Pick<
  UseFormReturn<FormValues>,
  'getValues' | 'setValues' | 'resetDefaultValues' | 'handleSubmit' | 'getErrors' | 'setError' | 'clearErrors'
>

/**
 * `changes` contains the values that differ from the stored ones, without the id. `foundId` is the id of a new record
 * that an earlier attempt has stored although its answer was lost.
 */
export type Change = Pick<FormChange, 'values' | 'stored'> & { changes: FormValues; foundId?: number | string }

interface SaveOptions {
  /** Continues with the saved record instead of closing the form. */
  stay?: boolean
  /** Also saves what the user types during the save, because another view is about to replace the form. */
  all?: boolean
  /**
   * Runs with the saved record before the form closes, for example to send it. If it returns false, the form stays
   * open.
   */
  finish?: (saved: FormValues) => Promise<boolean>
  /** Replaces closing the form, for example to open another page. Not called if the user has typed during the save. */
  leave?: (saved: FormValues) => void
  /** Only saves these fields, because the user may be typing in others. */
  only?: readonly string[]
}

/** The steps of a save, in this order. */
export interface Steps {
  onTyped?: () => void
  /** Returns the text field in which the user is typing, if it is saved when the user leaves it. */
  writing?: () => string | undefined
  /** Waits for defaults and pictures. Returns false if some could not be loaded. */
  arrive?: () => Promise<boolean>
  /**
   * Returns whether a colleague is editing the record, or undefined if the server does not answer. Can also report a
   * newer version with `follow`.
   */
  holder?: () => Promise<{ locked: boolean; user?: { displayName: string } | null } | undefined>
  /** Asks the user. `discard` names the fields to revert; the other changes are sent. */
  confirm?: (change: Change) => Promise<'send' | 'edit' | { discard: readonly string[] }>
  send: (change: Change) => Promise<FormSaveResult>
  /** Converts the answer to a save like the record that the form shows. */
  read?: (saved: FormValues) => FormValues
  fieldOfError?: FormDefinition['fieldOfError']
  /** `left`: the user has left the form. `open`: there are further changes, or `finish` keeps the form open. */
  onSaved?: (saved: FormValues, options: SaveOptions, outcome: 'finished' | 'open' | 'left') => void
}

/** Unsaved changes, the versions over which they were typed, and the reason if they were refused. */
export interface UnsavedChanges {
  changes: FormValues
  base: Base
  refused?: Refusal
}
interface Refusal {
  /**
   * `held`: a colleague is editing the record. `unanswered`: the server could not be reached. `contested`: a colleague
   * has changed the same fields.
   */
  why: 'failed' | 'held' | 'unanswered' | 'contested'
  /** The messages by field. */
  reasons: Record<string, string>
  /** The refused changes. Undefined after the user has returned to them, so that the next save sends them again. */
  changes?: FormValues
}

export type RecordEditor = ReturnType<typeof createRecordEditor>

/**
 * Manages a record that is being edited: its stored values, the user's changes and the save in progress. Forms,
 * previews and dialogs report events to it and render its state. `steps` is called again at each step, because the
 * screen can change during a save. `place` stores unsaved changes until the user returns to the record.
 */
export function createRecordEditor(
  opened: FormValues,
  form: Form,
  steps: () => Steps,
  place?: ReturnType<typeof useInputKeeper<UnsavedChanges>>,
) {
  const { subscribe, tell } = createListeners()
  let state = { phase: 'idle' as Phase, stored: opened, known: {} as Base['known'], contested: [] as readonly string[] }
  const change = (next: Partial<typeof state>): undefined => {
    state = { ...state, ...next }
    tell()
  }
  let refused: Refusal | undefined
  let latest = opened
  /** A save whose answer was lost. Its record must be looked for before it is sent again. */
  let lost: (Pick<FormSaveResult, 'find'> & { values: FormValues }) | undefined
  let foundId: Change['foundId']
  let typings = 0
  /** The value of `typings` that the newest save includes. Undefined until it has read the values. */
  let included: number | undefined
  let isGivenUp = false
  let current: SaveOptions = {}
  let running: Promise<FormValues | undefined> | undefined
  const inTurn = serialQueue()

  const changesIn = (values: FormValues) => {
    const { id: _, ...changes } = pickSelectedFields(values, changedFields(values, state.stored))
    return changes
  }
  const unsaved = () => changesIn(form.getValues())
  /** Replaces the values of some fields with the stored ones, so that they are not saved. */
  const without = (values: FormValues, names: readonly string[]): FormValues => ({
    ...values,
    ...Object.fromEntries(names.map((name) => [name, state.stored[name]])),
  })
  const isChanged = () => isSelected(changedFields({ ...form.getValues(), id: state.stored.id }, state.stored))
  /** This editor's entry in `place`. If there is another one, a newer preview of the record has taken over. */
  let ownEntry: UnsavedChanges | undefined
  const keepUnsaved = () => {
    if (place?.get() !== ownEntry) return
    const changes = unsaved()
    const isKept = (name: string) => name in changes
    const base = { stored: pick(state.stored, isKept), known: pick(state.known, isKept) }
    ownEntry = place && isChanged() ? { changes, base, refused } : undefined
    place?.keep(ownEntry)
  }
  const learnVersions = (versions: FormValues) => {
    state = { ...state, known: learn(state, versions) }
  }
  const mark = (reasons: Refusal['reasons']) => {
    const marked = listErrors(form.getErrors()).filter(({ type }) => type === SERVER_ERROR)
    form.clearErrors(marked.map(({ name }) => name))
    for (const [field, message] of Object.entries(reasons)) form.setError(field, { type: SERVER_ERROR, message })
  }
  const isBusy = () => ['waiting for defaults', 'asking', 'sending'].includes(state.phase)
  /** Whether the user has typed something that the running save does not include. */
  const isOvertaken = () => !!running && included !== undefined && included !== typings

  /**
   * Returns the saved record, or undefined. A second call joins the running save, so that a double click does not
   * create two records. If the user has typed meanwhile, it follows the running save instead.
   */
  function save(options: SaveOptions = {}) {
    if (running && !isOvertaken()) return running
    const saving = (running ? saveAfter(running, options) : saveAll(options)).finally(() => {
      if (running !== saving) return
      running = undefined
      if (isBusy()) change({ phase: 'idle' })
    })
    running = saving
    return saving
  }

  async function saveAfter(earlier: Promise<unknown>, options: SaveOptions) {
    // The form stays open for what the user types from now on, although the save may already include it.
    const asked = options.all ? undefined : typings
    included = asked
    // Its own caller handles an error.
    await earlier.catch(() => {})
    await nextRender()
    return isGivenUp ? undefined : saveAll(options, asked)
  }

  async function saveAll(options: SaveOptions, asked?: number) {
    isGivenUp = false
    current = options
    if (asked === undefined) included = undefined
    const isNew = state.stored.id == null
    let answer = await saveOnce(options, asked)
    while (answer?.hasMore && options.all && !isNew) {
      await nextRender()
      answer = await saveOnce(options)
    }
    return answer?.saved
  }

  async function saveOnce(
    options: SaveOptions,
    asked?: number,
  ): Promise<{ saved: FormValues; hasMore: boolean } | undefined> {
    change({ phase: 'waiting for defaults' })
    if ((await steps().arrive?.()) === false) return change({ phase: 'refused' })
    const typedBefore = asked ?? typings
    if (asked === undefined) included = typings
    // Errors of the server do not prevent another attempt.
    mark({})
    let valid: FormValues | undefined
    await form.handleSubmit((checked) => {
      valid = checked
    })()
    if (!valid) return change({ phase: 'refused' })
    const { only } = options
    const writing = steps().writing?.()
    const later = Object.keys(changesIn(valid)).filter((name) => name === writing || (only && !only.includes(name)))
    const typed = without(valid, later)
    if (later.length > 0 && !Object.keys(changesIn(typed)).length) {
      if (only && refused) refused = { ...refused, changes: pick(valid, (name) => only.includes(name)) }
      return change({ phase: 'idle' })
    }
    if (lost) {
      const found = await lost.find!()
      if (found === 'unknown') return change({ phase: 'idle' })
      if (found !== 'missing') goOnWith(found, lost.values)
      lost = undefined
      // Continues with the changes since the lost answer.
      if (found !== 'missing') return saveOnce(options, asked)
    }
    const before = state

    change({ phase: 'asking' })
    const { holder = async () => ({ locked: false, user: null }) } = steps()
    const held = await holder()
    if (!held) return refuse('unanswered', changesIn(typed), t(place ? 'MASK.SAVED_LATER' : 'MASK.LOCK_UNKNOWN'))
    if (held.locked)
      return refuse('held', changesIn(typed), t('MASK.MASK_OPENED_BY', { userName: held.user?.displayName ?? '' }))
    const { stored } = state
    // A newer version may have arrived with the lock.
    const merged = stored === before.stored ? typed : merge(typed, latest, before).values
    // Without a save button, the user must see a colleague's change before a save replaces it.
    const contested = place ? contestedChanges(state, changesIn(merged)) : {}
    const values = without(merged, Object.keys(contested))
    const changes = changesIn(values)
    const refuseContested = () => refuse('contested', contested, t('MASK.RECORD_CHANGED'))
    if (!isEqual(contested, {}) && isEqual(changes, {})) return refuseContested()
    const answer = await steps().confirm?.({ values, stored, changes, foundId })
    if (typeof answer === 'object') return discard(answer.discard) ? saveOnce(options, asked) : undefined
    if (answer === 'edit' || isGivenUp) return change({ phase: 'idle' })

    change({ phase: 'sending' })
    // The server may store them even if its answer is lost.
    learnVersions(changes)
    const { saved, failed, left, goesOn, find } = await steps().send({ values, stored, changes, foundId })
    if (failed) {
      lost = find && { find, values }
      if (left) form.setValues(left)
      return refuse(isPassing(failed.error) ? 'unanswered' : 'failed', changes, failed.error.message, failed.errors)
    }
    const sent = Object.keys(changedFields(values, stored))
    const shown = steps().read?.(saved) ?? saved
    // The server's version can differ from the sent one. Fields that only the form has are parts of the sent ones.
    learnVersions(pick(shown, (name) => sent.includes(name) || !Object.hasOwn(saved, name)))
    const mayClose = !isGivenUp && ((await options.finish?.(saved)) ?? true)

    // Only adds the sent values, because a colleague's change may have arrived during the save.
    const added = Object.fromEntries(sent.map((name) => [name, values[name]]))
    // The next save may begin before the screen knows that the record exists.
    if (state.stored.id == null) foundId = saved.id
    change({
      stored: { ...state.stored, ...added, id: saved.id },
      contested: state.contested.filter((name) => !sent.includes(name)),
    })
    form.resetDefaultValues(state.stored)
    accept()
    // Changes by the program during the save do not keep the form open.
    const isDone = mayClose && !goesOn && typings === typedBefore
    change({ phase: isDone ? 'finished' : 'idle' })
    if (!isEqual(contested, {})) refuseContested()
    steps().onSaved?.(saved, options, isGivenUp ? 'left' : isDone ? 'finished' : 'open')
    return { saved, hasMore: goesOn ?? isChanged() }
  }

  /** Continues with the record that the server has after a save whose answer was lost. */
  function goOnWith(record: FormValues, sent: FormValues) {
    const found = steps().read?.(record) ?? record
    const recognise = (values: FormValues) => withStoredEntries(values, sent, found)
    form.setValues(recognise(form.getValues()))
    // A new record was found by the sent values. An existing one may not have received them.
    if (state.stored.id == null) {
      foundId = record.id
      change({ stored: { ...state.stored, ...recognise(sent), id: record.id } })
    }
    learnVersions(found)
    follow(found)
  }

  /**
   * Shows errors of the server at their fields. All unsaved fields show the reason if there is no save button, or none
   * that works while a colleague is editing the record.
   */
  function refuse(why: Refusal['why'], changes: FormValues, reason: string, errors: SaveFailure['errors'] = []) {
    const reasons = place || why === 'held' ? sameFor(changes, reason) : {}
    for (const error of errors) {
      const field = steps().fieldOfError?.(error) ?? error.property
      if (field) reasons[field] = textOf('ERROR', error.code) ?? error.message
    }
    refused = { why, reasons, changes }
    mark(reasons)
    keepUnsaved()
    return change({ phase: 'refused' })
  }

  function accept() {
    if (refused) mark({})
    refused = undefined
    keepUnsaved()
  }

  /** Reverts some fields. Returns whether other changes are left to send. */
  function discard(names: readonly string[]) {
    form.setValues(Object.fromEntries(names.map((name) => [name, state.stored[name]])))
    accept()
    change({ phase: 'idle' })
    const left = Object.keys(unsaved())
    // A field that cannot be reverted would be refused again and again.
    return names.length > 0 && left.length > 0 && !left.some((name) => names.includes(name))
  }

  /** Updates the form with a newer record and keeps the user's changes. */
  function follow(record: FormValues) {
    if (latest === record) return
    latest = record
    if (Object.entries(record).every(([name, value]) => isEqual(value, state.stored[name]))) return
    const isNew = state.stored.id == null
    const { values, base } = merge(form.getValues(), record, state)
    form.setValues(values)
    form.resetDefaultValues(base.stored)
    state = { ...state, ...base }
    // Late defaults of a new record are no change by a colleague.
    if (isNew) learnVersions(record)
    if (place?.get()) keepUnsaved()
    const contested = contestedFields(state, unsaved())
    if (!isEqual(contested, state.contested)) change({ contested })
  }

  /** Saves fields without a save button. Refused changes wait until the user returns to them. */
  const saveTyped = (options?: SaveOptions) =>
    inTurn(async () => {
      if (!isChanged()) accept()
      else if (!isEqual(unsaved(), refused?.changes)) await save(options)
    })
  /** The user has seen that a colleague has changed this field, too, and returns to it. */
  const decide = (field?: string) => {
    if (field && refused?.why === 'contested' && field in refused.reasons)
      learnVersions(pick(state.stored, (name) => areTied(name, field)))
  }
  /** The user returns to the preview, to this field. */
  const comeBack = (field?: string) => {
    decide(field)
    if (refused) refused = { ...refused, changes: undefined }
  }

  return {
    subscribe,
    getState: () => state,
    isBusy,
    isOvertaken,
    /** Whether the record exists, or may exist because the answer to its save was lost. */
    isPerhapsStored: () => !!lost || state.stored.id != null,
    save,
    saveTyped: () => saveTyped(),
    comeBack,
    /** Sends refused changes again, but not what the user is typing now. */
    retry: async () => {
      const only = Object.keys(refused?.changes ?? {})
      if (!only.length) return
      comeBack()
      await saveTyped({ only })
    },
    /** Shows at the unsaved changes why they cannot be saved at the moment, until it is called without a reason. */
    hold: (reason?: string) => mark(reason ? sameFor(unsaved(), reason) : {}),
    /** Whether the changes wait until a colleague has finished editing the record. */
    isWaiting: () => refused?.why === 'held',
    isUnanswered: () => refused?.why === 'unanswered',
    /** Called when the user has changed a value. */
    typed: (field?: string) => {
      typings += 1
      if (running) tell()
      decide(field)
      keepUnsaved()
      steps().onTyped?.()
    },
    /**
     * Waits for a save that has been sent and cannot be taken back. Returns whether the form can then close, false if
     * it closes itself, or undefined if the user must be asked.
     */
    ending: async () => {
      if (state.phase !== 'sending' || current.finish) return undefined
      await running
      return (state.phase as Phase) === 'finished' ? !!current.stay : undefined
    },
    /**
     * Called when the user leaves or discards the form. Prevents sending changes while the form is still sliding out.
     */
    giveUp: () => {
      isGivenUp = true
    },
    /** Restores the changes that the user made before leaving the record. */
    takeUp: () => {
      const kept = place?.get()
      if (!kept) return
      ownEntry = { ...kept }
      place!.keep(ownEntry)
      refused = kept.refused
      // The changes may be on their way to the server.
      const before = { stored: { ...opened, ...kept.base.stored }, known: learn(kept.base, kept.changes) }
      const { values, base } = merge({ ...opened, ...kept.changes }, opened, before)
      state = { ...state, ...base }
      form.setValues(values)
      if (refused) mark(refused.reasons)
    },
    follow,
  }
}

const sameFor = (changes: FormValues, reason: string): Refusal['reasons'] =>
  Object.fromEntries(Object.keys(changes).map((name) => [name, reason]))

/** After it, the files that were just sent no longer count as new. */
const nextRender = () => new Promise((drawn) => setTimeout(drawn))
