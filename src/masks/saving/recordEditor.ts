import type { SaveFailure } from '../../data/save.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import type { FormSaveResult } from '../record/form.ts'
import { changedFields, type FormValues, isSelected, pickSelectedFields } from '../record/values.ts'
import { follow as merge } from './follow.ts'

/** `finished`: everything that was typed is stored. `refused`: nothing was stored, and the fields keep what was typed. */
export type Phase = 'idle' | 'waiting for defaults' | 'asking' | 'sending' | 'finished' | 'refused'

/** Where the values stand that the user sees. */
export interface Fields {
  getValues: () => FormValues
  /** Shows values that the user has not typed. */
  set: (values: FormValues) => void
  /** Only what differs from these values counts as changed. */
  setStored: (stored: FormValues) => void
  /** Answers the values to send, or nothing when one is wrong: its field says so. */
  check: () => Promise<FormValues | undefined>
  /** Shows beside each field why the server does not have its value, and removes what was shown before. */
  mark: (reasons: Reasons) => void
}
type Reasons = Record<string, string>

export interface Change {
  values: FormValues
  stored: FormValues
  /** The values that differ from the stored ones, without the id. */
  changes: FormValues
}

export type Refusal =
  | { why: 'failed'; failed: SaveFailure }
  | { why: 'held'; holder?: string }
  /** The server does not say who holds the record. */
  | { why: 'unknown' }
  /** A colleague has changed the same fields since they were typed. */
  | { why: 'contested' }

export interface SaveOptions {
  /** Goes on with the saved record in place of closing the form. */
  stay?: boolean
  /** Saves what is typed during the save, too: another view is about to replace the form. */
  all?: boolean
  /** What is done with the saved record before the form closes, such as sending it; false keeps the form open. */
  finish?: (saved: FormValues) => Promise<boolean>
  /** Where the form leads after the save, in place of closing. It stays open when the user has typed on. */
  leave?: (saved: FormValues) => void
}

/** What a save does on its way. */
export interface Steps {
  /** Waits for defaults and pictures; false when some did not arrive. */
  arrive: () => Promise<boolean>
  /** Says whether somebody else holds the record; nothing when the server does not answer. */
  holder: () => Promise<{ locked: boolean; user?: { displayName: string } | null } | undefined>
  /** Asks the user where that is needed. */
  confirm: (change: Change) => Promise<'send' | 'edit' | 'discard'>
  send: (change: Change) => Promise<FormSaveResult>
  /** What to show beside the fields. */
  explain: (refusal: Refusal, changes: FormValues) => Reasons
  /** `left`: the user is gone. `open`: more was typed, or `finish` wants the form to stay. */
  onSaved: (saved: FormValues, options: SaveOptions, outcome: 'finished' | 'open' | 'left') => void
}

/** What is typed and not stored. */
export interface Words {
  changes: FormValues
  reasons?: Reasons
  why?: Refusal['why']
}
/** Keeps it for a user who leaves the record and comes back. */
interface Place {
  get: () => Words | undefined
  keep: (words: Words | undefined) => void
}

export type RecordEditor = ReturnType<typeof createRecordEditor>

/**
 * Owns a record that is being edited: its stored values, what was typed, and what is on its way. Forms, previews and
 * dialogs report what happens and draw its state. `steps` is asked anew at each step: screens change while a save waits.
 */
export function createRecordEditor(opened: FormValues, fields: Fields, steps: () => Steps, place?: Place) {
  const { subscribe, tell } = createListeners()
  const inTurn = serialQueue()
  let phase: Phase = 'idle'
  let stored = opened
  let latest = opened
  let contested: readonly string[] = []
  /** `changes` are absent once the user has come back to them: the next save sends them again. */
  let refused: Partial<Words> | undefined
  let typings = 0
  let isGivenUp = false
  let running: Promise<FormValues | undefined> | undefined

  const enter = (next: Phase) => {
    phase = next
    tell()
  }
  const changeOf = (values: FormValues): Change => {
    const { id: _, ...changes } = pickSelectedFields(values, changedFields(values, stored))
    return { values, stored, changes }
  }
  const unsaved = () => changeOf(fields.getValues()).changes
  const isChanged = () => isSelected(changedFields({ ...fields.getValues(), id: stored.id }, stored))
  const keepWords = () =>
    place?.keep(isChanged() ? { changes: unsaved(), reasons: refused?.reasons, why: refused?.why } : undefined)

  // The life of a save, from the wish to the answer.

  async function saveOnce(options: SaveOptions) {
    enter('waiting for defaults')
    if (!(await steps().arrive())) return enter('refused')
    const typedBefore = typings
    const values = await fields.check()
    if (!values) return enter('refused')
    const change = changeOf(values)

    enter('asking')
    const held = await steps().holder()
    if (!held) return refuse({ why: 'unknown' }, change)
    if (held.locked) return refuse({ why: 'held', holder: held.user?.displayName }, change)
    const answer = await steps().confirm(change)
    if (answer === 'discard') return discard()
    if (answer === 'edit' || isGivenUp) return enter('idle')

    enter('sending')
    const { saved, failed, left, goesOn } = await steps().send(change)
    if (failed) {
      if (left) fields.set(left)
      return refuse({ why: 'failed', failed }, change)
    }
    const isFinished = !isGivenUp && ((await options.finish?.(saved)) ?? true)
    // A colleague's change may have arrived during the save: only what was sent is new.
    const sent = Object.keys(changedFields(values, change.stored)).map((name) => [name, values[name]])
    stored = { ...stored, ...Object.fromEntries(sent), id: saved.id }
    fields.setStored(stored)
    accept()
    // What the program has filled in during the save does not keep the form open.
    const isDone = isFinished && !goesOn && typings === typedBefore
    enter(isDone ? 'finished' : 'idle')
    steps().onSaved(saved, options, isGivenUp ? 'left' : isDone ? 'finished' : 'open')
    return { saved, hasMore: goesOn ?? isChanged() }
  }

  function refuse(refusal: Refusal, { changes }: Pick<Change, 'changes'>) {
    refused = { changes, reasons: steps().explain(refusal, changes), why: refusal.why }
    fields.mark(refused.reasons!)
    keepWords()
    enter('refused')
  }

  function accept() {
    if (refused) fields.mark({})
    refused = undefined
    keepWords()
  }

  function discard() {
    fields.set(Object.fromEntries(Object.keys(unsaved()).map((name) => [name, stored[name]])))
    accept()
    enter('idle')
  }

  /** Answers the saved record, or nothing. A second click joins the first: it must not create a second record. */
  function save(options: SaveOptions = {}) {
    if (running) return running
    isGivenUp = false
    const isNew = stored.id == null
    const saveAll = async () => {
      let answer = await saveOnce(options)
      while (answer?.hasMore && options.all && !isNew) {
        // Once the screen is drawn, the files that have just been sent are no longer new.
        await new Promise((drawn) => setTimeout(drawn))
        answer = await saveOnce(options)
      }
      return answer?.saved
    }
    running = saveAll().finally(() => {
      running = undefined
      if (isBusy()) enter('idle')
    })
    return running
  }

  const isBusy = () => phase === 'waiting for defaults' || phase === 'asking' || phase === 'sending'

  /** For fields without a save button: sends what was typed, once; refused values wait until the user comes back. */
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
    getPhase: () => phase,
    isBusy,
    getStored: () => stored,
    /** The fields that a colleague has changed since the user typed into them. */
    getContested: () => contested,
    /** Why the last save was refused. */
    getRefusal: () => refused?.why,
    save,
    saveTyped,
    comeBack,
    /** Sends refused values again as soon as there is hope, unless that would undo a colleague's change unasked. */
    retry: async () => {
      if (!refused?.changes) return
      if (contested.length) return refuse({ why: 'contested' }, refused as Words)
      comeBack()
      await saveTyped()
    },
    /** The user has typed or chosen something. */
    typed: () => {
      typings += 1
      keepWords()
    },
    /** The user has left the form, or discarded it while it still slides out: what is not sent yet is not sent. */
    giveUp: () => {
      isGivenUp = true
    },
    /** Shows what the user had typed before leaving the record. */
    takeUp: () => {
      const words = place?.get()
      if (!words) return
      fields.set(words.changes)
      if (!words.reasons) return
      refused = words
      fields.mark(words.reasons)
    },
    /** Goes on with a newer record; what the user has typed stays. `isNews` is false for defaults, which nobody else has changed. */
    follow: (record: FormValues, isNews = true) => {
      if (latest === record) return
      latest = record
      const next = merge(fields.getValues(), record, stored)
      stored = next.stored
      fields.set(next.values)
      fields.setStored(stored)
      if (place?.get()) keepWords()
      const typed = unsaved()
      const found = [...new Set([...contested.filter((name) => name in typed), ...(isNews ? next.contested : [])])]
      if (isEqual(found, contested)) return
      contested = found
      tell()
    },
  }
}
