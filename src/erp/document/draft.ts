import { ServerError, ServerParseError } from '@apollo/client/errors'
import { isUnauthorizedError } from '../../data/apiClient.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import {
  type AddChange,
  blockOf,
  type Change,
  type DocumentChange,
  type DraftDocument,
  type DraftRow,
  hasUnreadable,
  join,
  missingOf,
  NotSent,
  type PromptResult,
  placed,
  placedAsShown,
  type Relations,
  rowsWithNewSums,
  type SaveChange,
  subjectsOf,
  withChange,
  withKeys,
  withValues,
} from './draftChanges.ts'
import { addsParts, checkForParts, forParts } from './draftParts.ts'

export type Send = (change: Change, confirmed: readonly DraftRow[]) => Promise<DraftDocument>
interface Server {
  /** Sends a change. `Draft` has already removed the parts that the server has applied. */
  send: Send
  /** Reads the draft; undefined if the server no longer has it, for example after a restart. */
  read: () => Promise<DraftDocument | undefined>
  /**
   * Creates a new draft of the record as last saved. `unanswered` is the content of a save that may have stored a new
   * record. Throws `PerhapsStored` if that is not certain and the user does not want to risk a second record.
   */
  renew: (unanswered?: AnyRecord) => Promise<DraftDocument>
}

export class PerhapsStored extends Error {}

/** In ms: how long the newest change waits, so that quick keystrokes become one request. */
const quietFor = ({ kind }: Change) => (kind === 'head' ? 250 : kind === 'edit' ? UNTIL_LEFT : 0)
/** An edited row is sent when the user leaves it or makes another change. */
const UNTIL_LEFT = 2 ** 30
/** In ms: the delay before a request without an answer is repeated. */
const NEXT_TRY = 2000
/** In ms: how long a change is repeated if the server fails only on this one. */
const PATIENCE = 10_000
/** In ms: after this time, everything is marked that the server does not have yet. */
const LONG_OUTAGE = 120_000

/** A change that the server has refused, or that waits for it unusually long. */
export interface Refused {
  change: Change
  error?: unknown
}

/**
 * A change since the last save. Refused values and new rows stay on screen, and are sent again with the next change of
 * the same row or head, or with the next save. A refused move or removal is over: the rows are back in their place.
 */
interface Entry extends Refused {
  state: 'waiting' | 'sent' | 'applied' | 'refused'
  /** The last refusal. If the server had lost the draft, the change is sent once more, and a second refusal is final. */
  error?: unknown
  /** When the server began to fail on this change, although it answers other requests. */
  failingSince?: number
  /** The server had applied it to a draft that it has lost. */
  isRepeated?: boolean
}

/** A document as calculated by the server, with the unconfirmed changes on top. */
export class Draft {
  /** The head in the server's last answer, with the unconfirmed changes on top. The form shows it. */
  head: AnyRecord = {}
  rows: readonly DraftRow[] = []
  /** The record as last saved. */
  stored: AnyRecord
  /** Keys of the rows whose sums the server is calculating, including rows that are being removed. */
  busy: ReadonlySet<string> = new Set()
  /** The refused changes by row key; '' is the key of the head. */
  refusals: ReadonlyMap<string, Refused> = new Map()
  isClosed = false

  /** The changes since the last save, in the order in which the server receives them. */
  #changes: readonly Entry[] = []
  /** The rows in the server's last answer. */
  #confirmed: readonly DraftRow[] = []
  /** The rows from which the server has created the draft, or as which the draft was last saved. */
  #base: readonly DraftRow[]
  /** The version in the server's last answer. Only a save changes it. */
  #version: unknown
  #newStatus: AnyRecord = {}
  /** Undefined if the stored signature is unchanged. */
  #signature: AnyRecord | null | undefined
  /** The last change without an answer. The server may have applied it, so the draft is read before the next request. */
  #unanswered?: Entry
  #settling?: Promise<void>
  /** The head of the last save, if that was not answered. It helps to find a new record that the server may have stored. */
  #unansweredHead?: AnyRecord
  /** Set while changes wait because the server does not answer. `since` does not count the time without a connection. */
  #outage?: { error: unknown; since?: number }
  /** The row that the user is filling in. */
  #entered?: string
  /** Runs while the newest change can still be joined with another. Older changes are sent meanwhile. */
  #quiet?: ReturnType<typeof setTimeout>
  #isSending = false
  #listeners = createListeners()
  #server: Server

  constructor(document: DraftDocument, server: Server) {
    this.#server = server
    this.#take(document)
    this.stored = document
    this.#base = this.#confirmed
  }

  subscribe = this.#listeners.subscribe

  /** Whether the server cannot be reached, so that changes wait. At the end of a session the user is asked to sign in. */
  get isServerAway() {
    return !!this.#outage && !isUnauthorizedError(this.#outage.error)
  }

  get isDirty() {
    return this.#changes.some(({ change }) => change.kind !== 'save') || this.#signature !== undefined
  }

  /** The signature as the next save will store it. */
  get signature(): AnyRecord | null {
    return (this.#signature === undefined ? this.stored.signature : this.#signature) ?? null
  }

  /** Sets the signature to a temporary file, or to null for none. It is sent with the next save. */
  sign = (signature: AnyRecord | null) => {
    this.#signature = signature || this.stored.signature ? signature : undefined
    this.#show()
  }

  changeHead = (values: AnyRecord, answers: readonly PromptResult[] = []) =>
    this.change({ kind: 'head', values, answers })

  change = (change: DocumentChange) => {
    const next = change.kind === 'add' || change.kind === 'move' ? placed(change, this.rows) : change
    const subjects =
      'rows' in next ? next.rows.flatMap((row) => blockOf(this.rows, row).map(({ key }) => key)) : subjectsOf(next)
    const isOther = next.kind === 'add' && this.rows.some(({ key }) => key === next.row)
    const again = this.#takeBack(
      ({ state, change }) =>
        (state === 'refused' || (isOther && state === 'waiting')) &&
        subjectsOf(change).some((subject) => subjects.includes(subject)),
    )
    this.#placeRefused(withChange(this.rows, next))
    if (isOther) {
      // The user has chosen another article for a new row. What they have typed into it stays.
      const { values, find } = next
      this.#queue(again.map((change) => (change.kind === 'add' ? { ...change, values, find } : change)))
    } else this.#queue('rows' in next ? [next] : [...again, next])
  }

  /** Removes changes from the list, and returns those that are sent again. */
  #takeBack(test: (entry: Entry) => boolean) {
    const taken = this.#changes.filter(test)
    this.#changes = this.#changes.filter((entry) => !taken.includes(entry))
    return taken.flatMap(({ state, change }) => (state === 'waiting' || 'values' in change ? change : []))
  }

  #queue(changes: readonly Change[]) {
    for (const change of changes) {
      const last = this.#changes.at(-1)
      const joined = last?.state === 'waiting' && join(last.change, change)
      if (joined) last.change = joined
      else this.#changes = [...this.#changes, { change, state: 'waiting' }]
      if (change.kind === 'add' && change.find) void this.#complete(change.find)
      clearTimeout(this.#quiet)
      this.#quiet = setTimeout(this.leaveRow, quietFor(change))
    }
    this.#show()
    void this.#sendAll()
  }

  /** Adds the values of the article to a new row as soon as it is found. The search is repeated like a change. */
  async #complete(find: NonNullable<AddChange['find']>) {
    // The user can remove the row, or choose another article for it.
    const waiting = () => this.#in('waiting').find(({ change }) => change.kind === 'add' && change.find === find)
    const [result] = await Promise.allSettled([find()])
    const entry = waiting()
    if (entry?.change.kind !== 'add') return
    if (result.status === 'rejected') {
      entry.failingSince = isAway(result.reason) ? undefined : (entry.failingSince ?? Date.now())
      this.#fail(entry, result.reason)
    } else {
      this.#outage = undefined
      entry.change = { ...entry.change, values: { ...entry.change.values, ...result.value }, find: undefined }
      this.#show()
    }
    void this.#sendAll()
    if (waiting()) setTimeout(() => !this.isClosed && waiting() && void this.#complete(find), NEXT_TRY)
  }

  /** Called when the user leaves a row: its changes have waited until now, so that they become one request. */
  leaveRow = () => {
    clearTimeout(this.#quiet)
    this.#quiet = undefined
    void this.#sendAll()
  }

  /** Called when the user begins to fill in a row. Returns a function to call when they leave it. */
  enterRow(row?: string) {
    this.#entered = row
    return () => {
      this.#entered = undefined
      // A microtask: if only the selection changes, the user enters the same row again at once.
      queueMicrotask(this.leaveRow)
      this.#listeners.tell()
    }
  }

  /** Whether the user is filling in a row, and does not want to save yet. */
  get isInRow() {
    return this.#entered !== undefined && !this.#changes.some(({ change }) => change.kind === 'save')
  }

  async until(isTrue: () => boolean) {
    while (!isTrue())
      await new Promise<void>((resolve) => {
        const stop = this.subscribe(() => {
          stop()
          resolve()
        })
      })
  }

  /**
   * Rejects if the server refuses the save or a change before it. The typed values stay. `onFoundLater` is called if the
   * server turns out later to have stored a save that it has not answered. The relations must not be sent again then.
   */
  save(relations: Relations = {}, onFoundLater = () => {}): Promise<AnyRecord> {
    this.#keepNewStatus()
    const again = this.#takeBack(({ state }) => state === 'refused')
    return new Promise((resolve, reject) => {
      const signature = this.#signature
      this.#queue([...again, { kind: 'save', with: relations, signature, resolve, reject, onFoundLater }])
    })
  }

  /** A colleague has given the record this status, for example by converting it. The next save keeps it. */
  followStatus = (status: AnyRecord) => {
    this.#newStatus = status
  }

  /** The server saves the whole draft, which still has the old status. A status that the user has chosen is sent. */
  #keepNewStatus() {
    const isChanged = (name: string) => this.#newStatus[name] !== this.stored[name]
    const isChosen = (name: string) => this.head[name] !== this.stored[name]
    const names = Object.keys(this.#newStatus)
    if (names.some(isChanged) && !names.some(isChosen)) this.changeHead(this.#newStatus)
    this.#newStatus = {}
  }

  /** Stops sending changes when the form closes. */
  close() {
    this.isClosed = true
    clearTimeout(this.#quiet)
  }

  /** The oldest waiting change, if it can be sent now. */
  #next() {
    const waiting = this.#in('waiting')
    const [first] = waiting
    if (!first || this.isClosed || (this.#quiet && waiting.length === 1)) return undefined
    if (first.change.kind !== 'add') return first
    const { row, find } = first.change
    // The parts replace the row, so the user must have typed its amount.
    const isTyping = this.#entered === row && waiting.every(({ change }) => subjectsOf(change).includes(row))
    return find || (isTyping && addsParts(first.change)) ? undefined : first
  }

  /** Sends the waiting changes in their order, one at a time. */
  async #sendAll() {
    if (this.#isSending) return
    this.#isSending = true
    for (let next = this.#next(); next; next = this.#next())
      try {
        await (this.#unanswered ? this.settle() : this.#send(next))
      } catch (error) {
        this.#fail(next, error)
        if (this.#outage) await new Promise((resolve) => setTimeout(resolve, NEXT_TRY))
      }
    this.#isSending = false
  }

  async #send(entry: Entry) {
    const { change } = entry
    if (hasUnreadable(change)) throw new NotSent(t('ERROR.INVALID_VALUE'))
    const missing = missingOf(change, this.#confirmed)
    const shown = this.rows.find(({ key }) => 'row' in change && key === change.row)
    if (missing && shown && addsParts(change) && !entry.isRepeated) checkForParts(change, shown)
    const refused = this.#changes.slice(0, this.#changes.indexOf(entry)).find(({ state }) => state === 'refused')
    if (change.kind === 'save' && refused) throw refused.error
    const { head } = this
    let answer: DraftDocument | undefined
    entry.state = 'sent'
    try {
      answer = missing && (await this.#server.send(missing, this.#confirmed))
    } catch (error) {
      if (isUnanswered(error)) {
        this.#unanswered = entry
        entry.failingSince ??= Date.now()
        if (change.kind === 'save') this.#unansweredHead = head
        throw error
      }
      // The server also refuses every change of a draft that it no longer has.
      if (entry.error || !(await this.#isGone())) throw error
      const document = await this.#server.renew(this.#unansweredHead)
      entry.error = error
      return this.#startAgain(document)
    }
    this.#accept(entry, answer)
  }

  async #isGone() {
    try {
      return !(await this.#server.read())
    } catch (error) {
      if (isAway(error)) throw error
      return false
    }
  }

  #accept(entry: Entry, answer: DraftDocument | undefined) {
    const { change, isRepeated } = entry
    this.#outage = undefined
    Object.assign(entry, { state: 'applied', error: undefined, failingSince: undefined })
    if (change.kind === 'rebuild') this.#dropRows(change.rows)
    if (answer) this.#take(answer, change)
    if (change.kind === 'save' && answer) {
      this.#unansweredHead = undefined
      this.#noteSave(change, answer)
      change.resolve(answer)
    }
    if (addsParts(change) && !isRepeated)
      this.#changes = this.#changes.flatMap((later) =>
        later.state === 'waiting'
          ? [forParts(later.change, change.row, this.#confirmed)].flat().map((change) => ({ ...later, change }))
          : later,
      )
    this.#show()
  }

  #fail(entry: Entry, error: unknown) {
    const now = Date.now()
    if (!isUnanswered(error) || now - (entry.failingSince ?? now) >= PATIENCE) {
      this.#outage = undefined
      this.#refuse(entry, error)
    } else {
      entry.state = 'waiting'
      // A save fails at once, so that the user learns of it.
      for (const { change } of this.#changes) if (change.kind === 'save') change.reject(error)
      this.#changes = this.#changes.filter(({ change }) => change.kind !== 'save')
      const since = isOffline(error) ? undefined : (this.#outage?.since ?? now)
      this.#outage = this.#in('waiting').length ? { error, since } : undefined
    }
    this.#show()
  }

  #refuse(entry: Entry, error: unknown) {
    const { change } = entry
    Object.assign(entry, { state: 'refused', error })
    // Newer values of the same row or head are sent together with the refused ones.
    const newer = this.#in('waiting').find((next) => join(change, next.change))
    if (newer) newer.change = join(change, newer.change)!
    if (newer || change.kind === 'save') this.#changes = this.#changes.filter((other) => other !== entry)
    if (change.kind === 'save') change.reject(error)
    if (change.kind === 'add') this.#refuseRow(entry, change)
  }

  /** Keeps a new row in its place, with everything that the user has typed into it. */
  #refuseRow({ error }: Entry, { row }: AddChange) {
    // The user has removed the row in the meantime.
    if (!this.rows.some(({ key }) => key === row)) return this.#dropRows([row])
    for (const entry of this.#in('waiting'))
      if (subjectsOf(entry.change).includes(row)) Object.assign(entry, { state: 'refused', error })
    this.#placeRefused(this.rows)
  }

  /** Notes between which rows the refused new rows are shown, so that they stay there when others move. */
  #placeRefused(rows: readonly DraftRow[]) {
    for (const entry of this.#in('refused'))
      if (entry.change.kind === 'add') entry.change = placedAsShown(entry.change, rows)
  }

  /** Drops the open changes of rows that the server does not have. */
  #dropRows(gone: readonly string[]) {
    this.#changes = this.#changes.filter(
      ({ state, change }) => state === 'applied' || !('row' in change && gone.includes(change.row)),
    )
  }

  /** Finds out whether the server has applied the last change without an answer. Rejects while it is away. */
  async settle() {
    if (this.#unanswered)
      this.#settling ??= this.#readAgain(this.#unanswered).finally(() => {
        this.#settling = undefined
      })
    await this.#settling
  }

  async #readAgain(unanswered: Entry) {
    const { change } = unanswered
    try {
      const draft = await this.#server.read()
      const document = draft ?? (await this.#server.renew(this.#unansweredHead))
      const isSaved = document.updateTime !== this.#version && (!!draft || this.#isAsSent(document))
      if (draft || (change.kind === 'save' && isSaved)) this.#take(document, change)
      else this.#startAgain(document)
      if (change.kind === 'save' && isSaved) {
        this.#noteSave(change, document)
        change.onFoundLater()
      }
    } catch (error) {
      if (isAway(error) || error instanceof PerhapsStored) {
        // The server is away, so the change is not the cause.
        unanswered.failingSince = undefined
        throw error
      }
    }
    this.#unanswered = undefined
    this.#show()
  }

  /** Sends all changes again, because the server has lost the draft and created a new one. */
  #startAgain(document: DraftDocument) {
    for (const entry of this.#changes) {
      if (entry.state === 'applied') entry.isRepeated = true
      if (entry.state !== 'refused') entry.state = 'waiting'
    }
    this.#confirmed = this.#base
    this.#take(document)
    this.#base = this.#confirmed
  }

  /** Whether a changed record contains the lost draft. Otherwise a colleague has saved it. */
  #isAsSent({ positionList, ...head }: DraftDocument) {
    const changed = this.#changes.flatMap(({ state, change }) =>
      state === 'applied' && change.kind === 'head' ? Object.keys(change.values) : [],
    )
    return (
      isEqual(positionList.map(contentOf), this.#confirmed.map(contentOf)) &&
      changed.every((name) => isEqual(head[name], this.head[name]))
    )
  }

  #noteSave(save: SaveChange, document: DraftDocument) {
    this.stored = document
    this.#base = this.#confirmed
    this.#changes = this.#in('waiting', 'refused')
    if (this.#signature === save.signature) this.#signature = undefined
  }

  /** Continues with an answer of the server. */
  #take({ positionList, ...head }: DraftDocument, change?: Change) {
    this.#version = head.updateTime
    const before = this.#confirmed
    const added = this.#in('waiting', 'sent', 'refused').flatMap(({ change }) =>
      change.kind === 'add' ? change.row : [],
    )
    this.#confirmed = withKeys(positionList, before, added, change)
    const keys = new Set(this.#confirmed.map(({ key }) => key))
    // The server has added a refused row after all.
    for (const entry of this.#in('refused'))
      if (entry.change.kind === 'add' && keys.has(entry.change.row)) entry.state = 'applied'
    this.#dropRows(before.flatMap(({ key }) => (keys.has(key) ? [] : key)))
    const next = this.#open.reduce(
      (values, open) => (open.kind === 'head' ? withValues(values, open.values) : values),
      head,
    )
    if (!isEqual(next, this.head)) this.head = next
    this.#show()
  }

  #in(...states: readonly Entry['state'][]) {
    return this.#changes.filter(({ state }) => states.includes(state))
  }

  /** All changes that are shown although they are not part of the server's answer yet. */
  get #open(): readonly Change[] {
    // The rows of refused moves and removals return to their place.
    const kept = this.#in('refused').filter(({ change }) => 'values' in change)
    return [...this.#in('sent', 'waiting'), ...kept].map(({ change }) => change)
  }

  #show() {
    this.rows = this.#open.reduce(withChange, this.#confirmed)
    const waiting = this.#in('sent', 'waiting')
    this.busy = new Set(waiting.flatMap(({ change }) => rowsWithNewSums(change, this.#confirmed)))
    // In a long outage, everything typed that the server does not have yet is marked, too.
    const { error, since = Date.now() } = this.#outage ?? {}
    const late = Date.now() - since < LONG_OUTAGE ? [] : waiting.filter(({ change }) => 'values' in change)
    const marked = new Map(
      [...late.map(({ change }): Refused => ({ change, error })), ...this.#in('refused')].flatMap((one) =>
        subjectsOf(one.change).map((subject) => [subject, one]),
      ),
    )
    const isSame = [...marked].every(([subject, { error }]) => this.refusals.get(subject)?.error === error)
    if (!isSame || marked.size !== this.refusals.size) this.refusals = marked
    this.#listeners.tell()
  }
}

/** The values of a row without those that a save can replace. */
const contentOf = ({ id: _id, posId: _posId, key: _key, localId: _localId, ...values }: AnyRecord) => values

/** Without a connection or a session, the server does not even receive a request. */
const isOffline = (error: unknown) => error instanceof TypeError || isUnauthorizedError(error)

/** Whether the server is away, as opposed to failing because of a change. */
const isAway = (error: unknown) =>
  isOffline(error) || (ServerError.is(error) && [502, 503, 504].includes(error.statusCode))

/** Whether the server has not processed a change, as opposed to refusing it. */
export const isUnanswered = (error: unknown) =>
  isAway(error) || ServerParseError.is(error) || (ServerError.is(error) && error.statusCode >= 500)
