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
  NotSent,
  type PromptResult,
  placed,
  placedForServer,
  type Relations,
  rowsWithNewSums,
  type SaveChange,
  subjectsOf,
  withChange,
  withValues,
} from './draftChanges.ts'
import { addsParts, checkForParts, forParts } from './draftParts.ts'
import { Outbox } from './outbox.ts'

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

/**
 * A change that the server has refused, or that waits for it unusually long. New rows and typed values stay on screen,
 * and are sent again with the next change of the same row or head, or with the next save. Moved and removed rows return
 * to their place. The next save repeats these moves and removals, too, and fails if the server refuses them again. The
 * save after that leaves them out.
 */
export interface Refused {
  change: Change
  error: unknown
}

/** The delay of an edited row: it is sent when the user leaves it or makes another change. */
const UNTIL_LEFT = 2 ** 30
const HEAD_QUIET = 250

/** A document as calculated by the server, with the unconfirmed changes on top. */
export class Draft {
  /** The head in the server's last answer, with the unconfirmed changes on top. The form shows it. */
  head: AnyRecord = {}
  rows: readonly DraftRow[] = []
  /** The head as last saved. */
  stored: AnyRecord
  /** Keys of the rows whose sums the server is calculating, including rows that are being removed. */
  busy: ReadonlySet<string> = new Set()
  /** The refused changes by row key; '' is the key of the head. */
  refusals: ReadonlyMap<string, Refused> = new Map()

  #newStatus: AnyRecord = {}
  /** Undefined if the stored signature is unchanged. */
  #signature: AnyRecord | null | undefined
  #confirmed: readonly DraftRow[] = []
  #refused: readonly Refused[] = []
  /** The last change without an answer. The server may have applied it, so the draft is read before the next request. */
  #uncertain?: Change
  #settling?: Promise<void>
  /** When the record was last changed before the server copied it to its draft, or when the draft was last saved. */
  #version: unknown
  /** The head as sent with the last save, if that was not answered: the form may not have the id of its record yet. */
  #unanswered?: AnyRecord
  /** When the server began to fail on the first waiting change. It may still answer other requests. */
  #failingSince?: number
  /** Set while a change is repeated because the server has not processed it. */
  #outage?: { since: number; error: unknown }
  /** The rows as last saved, and all changes since then that the server has applied. */
  #saved: readonly DraftRow[] = []
  #applied: readonly Change[] = []
  /** Changes that the server had applied to a draft that it no longer has. They are sent again before all others. */
  #lost: readonly Change[] = []
  /** The row that the user is filling in. */
  #entered?: string
  #changes = 0
  #savedChanges = 0
  #listeners = createListeners()
  #server: Server
  #outbox: Outbox<Change, DraftDocument | undefined>

  constructor(document: DraftDocument, server: Server) {
    this.stored = document
    this.#version = document.updateTime
    this.#server = server
    this.#outbox = new Outbox<Change, DraftDocument | undefined>({
      send: (change) => this.#send(change),
      quiet: ({ kind }) => (kind === 'head' ? HEAD_QUIET : kind === 'edit' ? UNTIL_LEFT : 0),
      join,
      answered: (change, answer) => {
        this.#outage = undefined
        this.#failingSince = undefined
        if (change.kind === 'save' && answer) {
          this.stored = answer
          this.#version = answer.updateTime
          this.#unanswered = undefined
          change.finish(undefined, answer)
        }
        this.#apply(change, answer)
        if (!addsParts(change)) return
        this.#outbox.replace((next) => forParts(next, change.row, this.#confirmed))
        this.#show()
      },
      isUnanswered: (change, error) => {
        const now = Date.now()
        if (now - (this.#failingSince ?? now) >= patienceFor(error)) return false
        const isSame = patienceFor(this.#outage?.error) === patienceFor(error)
        this.#outage = { since: isSame ? this.#outage!.since : now, error }
        // A save fails at once, so that the user learns of it.
        this.#stopSaves(error)
        if (change.kind === 'save') return false
        this.#show()
        return true
      },
      failed: (change, error) => {
        this.#outage = undefined
        this.#failingSince = undefined
        if (change.kind === 'save') change.finish(error)
        else this.#refuse(change, error)
        this.#show()
      },
    })
    this.#take(document)
    this.#saved = this.#confirmed
  }

  subscribe = this.#listeners.subscribe

  /** Whether the server cannot be reached, so that changes wait. At the end of a session the user is asked to sign in. */
  get isServerAway() {
    return !!this.#outage && !isUnauthorizedError(this.#outage.error)
  }

  /** Finds out whether the server has stored the last save, if it was not answered. Rejects while the server is away. */
  async settleSave() {
    if (this.#uncertain?.kind === 'save') await this.#settle()
  }

  get isDirty() {
    return this.#changes > this.#savedChanges || this.#signature !== undefined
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
    this.#changes++
    const next = change.kind === 'add' || change.kind === 'move' ? placed(change, this.rows) : change
    const refused = this.#refusedOf(change)
    if (next.kind === 'add') this.#fillIn(next)
    const isRefusedRow = refused.some((one) => one.change.kind === 'add')
    if (next.kind === 'add' && isRefusedRow) {
      // The user has chosen another article for a refused row. What they have typed into it stays.
      const { values, found } = next
      this.#sendAgain(refused, (change) => (change.kind === 'add' ? { ...change, values, found } : change))
      return this.#show()
    }
    // If the user changes a row that could not be moved or removed, the move or removal is not repeated.
    const isSentAgain = ({ change }: Refused) => !('rows' in next) && 'values' in change
    this.#forget(refused.filter((one) => !isSentAgain(one)))
    this.#sendAgain(refused.filter(isSentAgain))
    this.#outbox.add(next)
    this.#show()
  }

  /**
   * Adds the values of the article to a new row as soon as it is found, even if earlier changes are still being sent.
   */
  #fillIn({ found }: AddChange) {
    const show = (missing: AnyRecord) => {
      for (const change of this.#open)
        if (change.kind === 'add' && change.found === found) amend(change, { values: { ...change.values, ...missing } })
      this.#show()
    }
    // `#send` also waits for the search, and reports its failure.
    found?.then(show, () => {})
  }

  /** Called when the user leaves a row: its changes have waited until now, so that they become one request. */
  leaveRow = () => this.#outbox.release()

  /** Called when the user begins to fill in a row. Returns a function to call when they leave it. */
  enterRow(row?: string) {
    this.#entered = row
    return () => {
      this.#entered = undefined
      this.leaveRow()
      this.#listeners.tell()
    }
  }

  /** Whether the user is filling in a row, and does not want to save yet. */
  get isInRow() {
    return this.#entered !== undefined && !this.#outbox.open.some(({ kind }) => kind === 'save')
  }

  /** Resolves when the user has left a row, or has changed or saved something else. */
  #untilLeft(row: string) {
    const isElsewhere = (change: Change) => !subjectsOf(change).includes(row)
    return this.until(() => this.#entered !== row || this.#outbox.open.some(isElsewhere))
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
    this.#forget(this.#refused.filter(({ change }) => change.isLastTry && !('values' in change)))
    this.#sendAgain(this.#refused, (change) => ({ ...change, isLastTry: true }))
    const changes = this.#changes
    const signature = this.#signature
    return new Promise((resolve, reject) => {
      let hasFailed = false
      const finish = (error: unknown, saved: AnyRecord = {}) => {
        if (error) {
          hasFailed = true
          return reject(error)
        }
        this.#savedChanges = changes
        if (this.#signature === signature) this.#signature = undefined
        if (hasFailed) onFoundLater()
        resolve(saved)
      }
      this.#outbox.add({ kind: 'save', with: relations, signature, finish })
      this.#show()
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
  close = () => this.#outbox.close()

  get isClosed() {
    return this.#outbox.isClosed
  }

  /** Returns undefined if there is nothing to send. `isRenewed`: the draft has just been created again. */
  async #send(change: Change, isRenewed = false): Promise<DraftDocument | undefined> {
    if (hasUnreadable(change)) throw new NotSent(t('ERROR.INVALID_VALUE'))
    // These errors do not come from the server, so they must not start the search for a lost draft below.
    if (change.kind === 'add') {
      await change.found
      // The parts replace the row, so the user must have typed its amount.
      if (addsParts(change)) await this.#untilLeft(change.row)
      const isOther = (next: Change) => next !== change && next.kind === 'add' && next.row === change.row
      // Meanwhile the user has closed the form, or chosen another article for the row.
      if (this.isClosed || this.#outbox.open.some(isOther)) throw new NotSent()
      const shown = this.rows.find(({ key }) => key === change.row)
      if (shown && addsParts(change)) checkForParts(change, shown)
    }
    await this.#settle()
    for (const lost of this.#lost) await this.#repeat(lost)
    try {
      return await this.#sendOnce(change)
    } catch (error) {
      // The server also refuses every change of a draft that it no longer has.
      if (isUnanswered(error) || isRenewed || !(await this.#isGone())) throw error
      await this.#renew()
      return this.#send(change, true)
    }
  }

  async #isGone() {
    try {
      return !(await this.#server.read())
    } catch (error) {
      if (isAway(error)) throw error
      return false
    }
  }

  /** Repeats a change that was part of a lost draft. */
  async #repeat(change: Change) {
    let answer: DraftDocument | undefined
    try {
      answer = await this.#sendOnce(change)
    } catch (error) {
      if (isUnanswered(error) || change.kind === 'save') throw error
      this.#refuse(change, error)
    }
    this.#lost = this.#lost.slice(1)
    this.#apply(change, answer)
  }

  async #sendOnce(change: Change) {
    const isThere = (row: string) => this.#confirmed.some(({ key }) => key === row)
    if ('row' in change && isThere(change.row) === (change.kind === 'add')) return undefined
    let rest = change
    if (rest.kind === 'remove') {
      rest = { ...rest, rows: rest.rows.filter(isThere) }
      if (!rest.rows.length) return undefined
    }
    if (rest.kind === 'add' || rest.kind === 'move') rest = placedForServer(rest, this.#confirmed)
    const { head } = this
    try {
      return await this.#server.send(rest, this.#confirmed)
    } catch (error) {
      if (isUnanswered(error)) {
        this.#uncertain = change
        if (change.kind === 'save') this.#unanswered = head
        this.#failingSince ??= Date.now()
      }
      throw error
    }
  }

  /** Finds out whether the server has applied the last change without an answer. */
  async #settle() {
    if (!this.#uncertain) return
    this.#settling ??= this.#readAgain(this.#uncertain).finally(() => {
      this.#settling = undefined
    })
    await this.#settling
  }

  async #readAgain(uncertain: Change) {
    try {
      const document = await this.#server.read()
      if (!document) await this.#renew(uncertain)
      else {
        const isSaved = uncertain.kind === 'save' && document.updateTime !== this.#version
        this.#take(document, uncertain)
        if (isSaved) this.#noteSave(uncertain, document)
      }
    } catch (error) {
      if (isAway(error) || error instanceof PerhapsStored) {
        this.#failingSince = undefined
        throw error
      }
    }
    this.#uncertain = undefined
  }

  async #renew(uncertain?: Change) {
    const document = await this.#server.renew(this.#unanswered)
    // A colleague may have saved the record meanwhile.
    const isSaved = uncertain?.kind === 'save' && document.updateTime !== this.#version && this.#isAsSent(document)
    this.#version = document.updateTime
    this.#lost = isSaved ? [] : [...this.#applied, ...this.#lost]
    this.#applied = []
    if (!isSaved) this.#confirmed = this.#saved
    this.#take(document, uncertain)
    this.#saved = this.#confirmed
    if (isSaved) this.#noteSave(uncertain, document)
  }

  /** Whether a record contains the draft, so that only the answer to its save was lost. */
  #isAsSent({ positionList, ...head }: DraftDocument) {
    const changed = this.#applied.flatMap((change) => (change.kind === 'head' ? Object.keys(change.values) : []))
    return (
      isEqual(positionList.map(contentOf), this.#confirmed.map(contentOf)) &&
      changed.every((name) => isEqual(head[name], this.head[name]))
    )
  }

  /** Continues from a save that the server has stored without an answer. */
  #noteSave(uncertain: SaveChange, document: DraftDocument) {
    this.stored = document
    this.#version = document.updateTime
    this.#applied = []
    this.#saved = this.#confirmed
    uncertain.finish(undefined, document)
  }

  #apply(change: Change, answer: DraftDocument | undefined) {
    const isSave = change.kind === 'save'
    this.#applied = isSave ? [] : [...this.#applied, change]
    if (change.kind === 'rebuild') this.#dropChangesOf(change.rows)
    if (answer) this.#take(answer, change)
    else this.#show()
    if (isSave) this.#saved = this.#confirmed
  }

  #stopSaves(error: unknown) {
    for (const change of this.#outbox.drop(({ kind }) => kind === 'save'))
      if (change.kind === 'save') change.finish(error)
  }

  /** Drops unsent and refused changes of rows that do not exist on the server. */
  #dropChangesOf(gone: readonly string[]) {
    const isGone = (row: string) => gone.includes(row)
    const isOver = (change: Change) =>
      change.kind === 'remove' ? change.rows.every(isGone) : 'row' in change && isGone(change.row)
    this.#refused = this.#refused.filter(({ change }) => !isOver(change))
    const dropped = this.#outbox.drop(isOver)
    this.#outbox.replace((change) =>
      change.kind === 'remove' ? { ...change, rows: change.rows.filter((row) => !isGone(row)) } : change,
    )
    return dropped
  }

  #keep(changes: readonly Change[], error: unknown) {
    this.#refused = [...this.#refused, ...changes.map((change) => ({ change, error }))]
  }

  #refuse(change: Exclude<Change, SaveChange>, error: unknown) {
    if (change.kind === 'add') return this.#refuseRow(change, error)
    // The newer values of the same row or head are sent together with the refused ones.
    const newer = this.#outbox.open.find((next) => join(change, next))
    const isRemoval = (next: Change) => next.kind === 'remove' && 'row' in change && next.rows.includes(change.row)
    // A save must not follow a failed change, unless newer values or the removal of the row are sent before it.
    const next = this.#outbox.open.find((next) => next.kind === 'save' || next === newer || isRemoval(next))
    const isLastTry = change.isLastTry || next?.kind === 'save'
    if (next?.kind === 'save') this.#stopSaves(error)
    const kept = { ...change, isLastTry }
    if (newer) amend(newer, join(change, newer))
    else this.#keep(kept.kind === 'remove' ? kept.rows.map((row) => ({ ...kept, rows: [row] })) : [kept], error)
  }

  /** Keeps a new row in its place, with everything that the user has typed into it. */
  #refuseRow(change: AddChange, error: unknown) {
    const place = this.rows.findIndex(({ key }) => key === change.row)
    const row = placed({ ...change, before: this.rows[place + 1]?.key }, this.rows)
    const dropped = this.#dropChangesOf([change.row])
    const typed = dropped.filter(({ kind }) => kind === 'edit')
    const other = dropped.findLast((next) => next.kind === 'add')
    // The user has removed the row in the meantime.
    if (place < 0) return
    this.#stopSaves(error)
    this.#keep([row, ...typed], error)
    // Meanwhile the user has chosen another article for the row.
    if (other) this.change(other)
  }

  /** The refused changes of the rows or the head that a change affects. */
  #refusedOf(change: DocumentChange) {
    const subjects =
      'rows' in change
        ? change.rows.flatMap((row) => blockOf(this.rows, row).map(({ key }) => key))
        : subjectsOf(change)
    return this.#refused.filter(({ change }) => subjectsOf(change).some((subject) => subjects.includes(subject)))
  }

  #forget(refused: readonly Refused[]) {
    this.#refused = this.#refused.filter((one) => !refused.includes(one))
  }

  #sendAgain(refused: readonly Refused[], renew = (change: Change) => change) {
    this.#forget(refused)
    for (const { change } of refused) this.#outbox.add(renew(change))
  }

  #take({ positionList, ...head }: DraftDocument, change?: Change) {
    const before = this.#confirmed
    const known = new Map(before.map((row) => [row.id, row]))
    const added = new Set(
      [change, ...this.#lost, ...this.#outbox.open, ...this.#refused.map(({ change }) => change)].flatMap((open) =>
        open?.kind === 'add' ? open.row : [],
      ),
    )
    // Some positions have no `localId`. Only one row is added at a time, and its parts follow it.
    const isNamed = positionList.some(({ localId }) => added.has(localId))
    let newKey = change?.kind === 'add' && !isNamed ? change.row : undefined
    let parts = 0
    // The keys of parts do not contain their ids, because the ids can be different in a new draft.
    const keyOfPart = () => (change?.kind === 'add' ? `${change.row}.${++parts}` : undefined)
    this.#confirmed = positionList.map((values, index) => {
      // A save can replace the ids.
      const old = known.get(values.id) ?? (change?.kind === 'save' ? before[index] : undefined)
      const isAdded = !old && added.delete(values.localId)
      const row: DraftRow = {
        ...values,
        key: old?.key ?? (isAdded ? values.localId : newKey) ?? keyOfPart() ?? String(values.id),
      }
      if (!old && !isAdded) newKey = undefined
      // Unchanged rows stay the same object, so they are not redrawn.
      return old && isEqual(old, row) ? old : row
    })
    const keys = new Set(this.#confirmed.map(({ key }) => key))
    const late = this.#refused.filter(({ change }) => change.kind === 'add' && keys.has(change.row))
    this.#forget(late)
    this.#applied = [...this.#applied, ...late.map(({ change }) => change)]
    const gone = before.flatMap(({ key }) => (keys.has(key) ? [] : key))
    if (gone.length) this.#dropChangesOf(gone)
    const next = this.#open.reduce(
      (values, open) => (open.kind === 'head' ? withValues(values, open.values) : values),
      head,
    )
    if (!isEqual(next, this.head)) this.head = next
    this.#show()
  }

  /** All changes that are not part of the server's answer yet. */
  get #open(): readonly Change[] {
    // Refused moves and removals are left out, so that their rows return to their place.
    const kept = this.#refused.flatMap(({ change }) => ('values' in change ? change : []))
    return [...this.#lost, ...this.#outbox.open, ...kept]
  }

  #show() {
    this.rows = this.#open.reduce(withChange, this.#confirmed)
    const waiting = [...this.#lost, ...this.#outbox.open]
    this.busy = new Set(waiting.flatMap((change) => rowsWithNewSums(change, this.#confirmed)))
    this.#mark()
    this.#listeners.tell()
  }

  /** Marks refused changes and, in a long outage, everything that the server does not have yet. */
  #mark() {
    const { since = 0, error } = this.#outage ?? {}
    const isLong = patienceFor(error) === RESTART && Date.now() - since >= RESTART
    const waiting = isLong ? this.#open.flatMap((change) => ('values' in change ? { change, error } : [])) : []
    const marked = new Map(
      [...waiting, ...this.#refused].flatMap((one) => subjectsOf(one.change).map((subject) => [subject, one])),
    )
    const isSame = [...marked].every(([subject, { error }]) => this.refusals.get(subject)?.error === error)
    if (!isSame || marked.size !== this.refusals.size) this.refusals = marked
  }
}

/** The values of a row without those that a save can replace. */
const contentOf = ({ id: _id, posId: _posId, key: _key, localId: _localId, ...values }: AnyRecord) => values

/** Replaces values of an unconfirmed change in place, because it may already be waiting in `#send`. */
function amend<C extends Change>(change: C, values: Partial<C> | undefined) {
  Object.assign(change, values)
}

/** In ms: how long a restart of the server may take. */
const RESTART = 120_000

/** In ms: how long a change is repeated after an error. 0 if the server has refused it. */
function patienceFor(error: unknown) {
  // The change waits until the user is online or signed in again.
  if (error instanceof TypeError || isUnauthorizedError(error)) return Number.POSITIVE_INFINITY
  const status = ServerError.is(error) ? error.statusCode : 0
  if ([502, 503, 504].includes(status)) return RESTART
  // The server may fail because of this change, which must not block the others for long.
  return status >= 500 || ServerParseError.is(error) ? 10_000 : 0
}

/** Whether the server is away, as opposed to failing because of a change. */
const isAway = (error: unknown) => patienceFor(error) >= RESTART

/** Whether the server has not processed a change, as opposed to refusing it. */
export const isUnanswered = (error: unknown) => patienceFor(error) > 0
