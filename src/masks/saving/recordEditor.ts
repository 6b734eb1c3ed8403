import type { UseFormReturn } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { isPassing } from '../../data/apiClient.tsx'
import type { SaveFailure } from '../../data/save.ts'
import { ServerErrors } from '../../data/serverErrors.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import type { FormChange, FormDefinition, FormSaveResult } from '../record/form.ts'
import { withStoredEntries } from '../record/recordLists.ts'
import { changesOf, type FormValues } from '../record/values.ts'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import {
  type Base,
  choicesWith,
  contestedChanges,
  contestedFields,
  isUnnoticed,
  learn,
  merge,
  pick,
  type Ties,
} from './versions.ts'

/**
 * `finished`: the last save has stored all changes. `refused`: it has stored nothing, and the fields keep the user's
 * values.
 */
type Phase = 'idle' | 'waiting for defaults' | 'asking' | 'sending' | 'finished' | 'refused'

/**
 * Contains the current values and their errors. The editor needs only these functions, so it works without a screen.
 */
type Form = Omit<UseFormReturn<FormValues>, 'formState'>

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
  /** Nothing was saved, for example because a field is invalid. */
  onNotSaved?: () => void
}

/** Why changes were refused. */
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

export interface EditorOptions extends Ties {
  /** Without a save button, a save never replaces a colleague's change that the user has not seen. */
  hasSaveButton?: boolean
  /** Keeps the editor while it has unsaved changes, so that it can outlive its screen. */
  place?: { get(): unknown; keep(editor?: object): void }
}

export type RecordEditor = ReturnType<typeof createRecordEditor>

/**
 * Manages a record that is being edited: its stored values, the user's changes and the save in progress. Forms,
 * previews and dialogs report events to it and render its state. `screen` returns the steps. It is called again at each
 * step, because the screen can change during a save.
 */
export function createRecordEditor(
  opened: FormValues,
  form: Form,
  screen: () => Steps,
  { hasSaveButton = true, place, ...ties }: EditorOptions = {},
) {
  const { subscribe, tell } = createListeners()
  let state = { phase: 'idle' as Phase, stored: opened, known: {} as Base['known'], contested: [] as readonly string[] }
  const change = (next: Partial<typeof state>): undefined => {
    state = { ...state, ...next }
    tell()
  }
  /** The open screens of the record. The steps are those of the newest, or of the last one that has closed. */
  const screens = new Set<() => Steps>()
  let steps = screen
  let refused: Refusal | undefined
  /** The last save, if it has failed. The server may have stored it, so the next save first calls `find`, if there is one. */
  let lost: (Pick<FormSaveResult, 'find'> & { values: FormValues }) | undefined
  let foundId: Change['foundId']
  /** When a warning about a colleague's change last appeared. */
  let warned = 0
  let typings = 0
  /** The value of `typings` that the newest save includes. Undefined until it has read the values. */
  let included: number | undefined
  let isGivenUp = false
  let current: SaveOptions = {}
  let running: Promise<FormValues | undefined> | undefined
  const inTurn = serialQueue()

  const changesIn = (values: FormValues) => changesOf(values, state.stored)
  const unsaved = () => changesIn(form.getValues())
  /** Replaces the values of some fields with the stored ones, so that they are not saved. */
  const without = (values: FormValues, names: readonly string[]): FormValues => ({
    ...values,
    ...Object.fromEntries(names.map((name) => [name, state.stored[name]])),
  })
  const isChanged = () => !isEqual(unsaved(), {})
  const keep = () => {
    if (running || isChanged()) place?.keep(editor)
    else if (place?.get() === editor) place.keep()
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
    const saving = saveAll(options, running).finally(() => {
      if (running !== saving) return
      running = undefined
      keep()
      if (isBusy()) change({ phase: 'idle' })
    })
    running = saving
    return saving
  }

  async function saveAll(options: SaveOptions, earlier?: Promise<unknown>) {
    // The form stays open for what the user types from now on, although the save may already include it.
    const asked = earlier && !options.all ? typings : undefined
    included = asked
    if (earlier) {
      // Its own caller handles an error.
      await earlier.catch(() => {})
      await nextRender()
      if (isGivenUp) return undefined
    }
    isGivenUp = false
    current = options
    const isNew = state.stored.id == null
    let answer = await saveOnce(options, asked)
    while (answer?.hasMore && options.all && !isNew) {
      await nextRender()
      answer = await saveOnce(options)
    }
    if (!answer) steps().onNotSaved?.()
    return answer?.saved
  }

  async function saveOnce(
    options: SaveOptions,
    asked?: number,
  ): Promise<{ saved: FormValues; hasMore: boolean } | undefined> {
    change({ phase: 'waiting for defaults' })
    if ((await steps().arrive?.()) === false) return change({ phase: 'refused' })
    if (lost?.find) {
      const found = await lost.find()
      if (found === 'unknown') return change({ phase: 'idle' })
      if (found !== 'missing') goOnWith(found, lost.values)
      lost = undefined
    }

    change({ phase: 'asking' })
    const seen = isUnnoticed(warned) ? [] : state.contested
    // A newer version of the record may arrive with the lock.
    const { holder = async () => ({ locked: false, user: null }) } = steps()
    const held = await holder()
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
    if (later.length > 0 && isEqual(changesIn(typed), {})) {
      if (only && refused) refused = { ...refused, changes: pick(valid, (name) => only.includes(name)) }
      return change({ phase: 'idle' })
    }
    if (!held)
      return refuse('unanswered', changesIn(typed), t(hasSaveButton ? 'MASK.LOCK_UNKNOWN' : 'MASK.WAITING_FOR_SERVER'))
    if (held.locked)
      return refuse('held', changesIn(typed), t('MASK.MASK_OPENED_BY', { userName: held.user?.displayName ?? '' }))
    // The form has just shown that a colleague has changed the same fields. The next click replaces their changes.
    if (hasSaveButton && state.contested.some((name) => !seen.includes(name))) return change({ phase: 'refused' })
    const { stored } = state
    const contested = hasSaveButton ? {} : contestedChanges(state, changesIn(typed), ties)
    const values = without(typed, Object.keys(contested))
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
    lost = failed && { find, values }
    if (failed) {
      if (left) form.setValues(left)
      const isUnanswered = isPassing(failed.error) && !failed.errors.length
      const reason = isUnanswered ? t('MASK.WAITING_FOR_SERVER') : failed.error.message
      return refuse(isUnanswered ? 'unanswered' : 'failed', changes, reason, failed.errors)
    }
    const sent = pick(values, (name) => Object.hasOwn(changes, name))
    const shown = steps().read?.(saved) ?? saved
    // Forgets the replaced versions: if one returns, a colleague has restored it.
    state = {
      ...state,
      known: { ...state.known, ...Object.fromEntries(Object.entries(sent).map(([name, value]) => [name, [value]])) },
    }
    // The server's version can differ from the sent one. Fields that `read` has added for the form are derived from the
    // sent ones.
    learnVersions(pick(shown, (name) => Object.hasOwn(sent, name) || !Object.hasOwn(saved, name)))
    const mayClose = !isGivenUp && ((await options.finish?.(saved)) ?? true)

    // The next save may begin before the screen is rendered with the id.
    if (state.stored.id == null) foundId = saved.id
    // Only adds the sent values, because a colleague's change may have arrived during the save.
    change({
      stored: { ...state.stored, ...sent, id: saved.id },
      contested: state.contested.filter((name) => !Object.hasOwn(sent, name)),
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
    const reasons = !hasSaveButton || why === 'held' ? sameFor(changes, reason) : {}
    for (const error of errors) {
      const field = steps().fieldOfError?.(error) ?? error.property
      const text = textOf('ERROR', error.code) ?? error.message
      if (field) reasons[field] = text
      else if (ServerErrors.isLeftToCaller(error)) notify({ text, variant: 'error' })
    }
    refused = { why, reasons, changes }
    mark(reasons)
    return change({ phase: 'refused' })
  }

  function accept() {
    if (refused) {
      mark({})
      refused = undefined
      tell()
    }
    keep()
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
    if (Object.entries(record).every(([name, value]) => isEqual(value, state.stored[name]))) return
    // A preview only shows stored records. Several of them have no common id.
    const isNew = hasSaveButton && state.stored.id == null
    // The record can already contain the new entries of a save whose answer was lost.
    const mine = lost ? withStoredEntries(form.getValues(), lost.values, record) : form.getValues()
    const { values, base } = merge(mine, record, state, ties)
    form.setValues(values)
    form.resetDefaultValues(base.stored)
    state = { ...state, ...base }
    // Late defaults of a new record are no change by a colleague.
    if (isNew) learnVersions(record)
    keep()
    const contested = contestedFields(state, unsaved())
    if (contested.some((name) => !state.contested.includes(name))) warned = Date.now()
    if (!isEqual(contested, state.contested)) change({ contested })
  }

  /** Saves fields without a save button. Refused changes wait until the user returns to them. */
  async function saveTyped(options?: SaveOptions) {
    if (!isChanged()) accept()
    else if (!isEqual(unsaved(), refused?.changes)) await save(options)
  }
  /** The user has seen that a colleague has changed this field, too, and returns to it. */
  const decide = (field?: string) => {
    if (!field || refused?.why !== 'contested' || !(field in refused.reasons)) return
    const decided = choicesWith([field], unsaved(), state.stored, ties)
    learnVersions(pick(state.stored, (name) => decided.includes(name)))
  }
  /** The user returns to the preview, to this field. */
  const comeBack = (field?: string) => {
    decide(field)
    if (refused) refused = { ...refused, changes: undefined }
  }

  const editor = {
    form,
    /**
     * Called when a screen opens. Returns a function to call when it closes, which returns whether an earlier one is still
     * open, such as the preview below a drawer.
     */
    show: (screen: () => Steps) => {
      screens.add(screen)
      steps = screen
      // Fields do not always show errors that were set before they were drawn.
      if (refused) mark(refused.reasons)
      return () => {
        screens.delete(screen)
        steps = [...screens].at(-1) ?? steps
        return screens.size > 0
      }
    },
    subscribe,
    getState: () => state,
    isBusy,
    isOvertaken,
    /** Whether the record exists, or may exist because the answer to its save was lost. */
    isPerhapsStored: () => !!lost?.find || state.stored.id != null,
    isAnswerLost: () => !!lost?.find,
    save,
    saveTyped: () => inTurn(() => saveTyped()),
    comeBack,
    /** Sends refused changes again, but not what the user is typing now. */
    retry: () =>
      inTurn(async () => {
        const only = Object.keys(refused?.changes ?? {})
        if (!only.length) return
        comeBack()
        await saveTyped({ only })
      }),
    /** Shows at the unsaved changes why they cannot be saved at the moment, until it is called without a reason. */
    hold: (reason?: string) => mark(reason ? sameFor(unsaved(), reason) : {}),
    /** Whether the changes wait until a colleague has finished editing the record. */
    isWaiting: () => refused?.why === 'held',
    isUnanswered: () => refused?.why === 'unanswered',
    isContested: () => refused?.why === 'contested',
    /** Called when the user has changed a value. */
    typed: (field?: string) => {
      typings += 1
      if (running) tell()
      decide(field)
      keep()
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
    /** Resolves when the changes up to now have been saved or refused. */
    settled: () => inTurn(async () => {}),
    unsaved,
    reasons: () => refused?.reasons,
    follow,
  }
  return editor
}

const sameFor = (changes: FormValues, reason: string): Refusal['reasons'] =>
  Object.fromEntries(Object.keys(changes).map((name) => [name, reason]))

/** Resolves after the next render. From then on, files that were just sent no longer count as new. */
const nextRender = () => new Promise((drawn) => setTimeout(drawn))
