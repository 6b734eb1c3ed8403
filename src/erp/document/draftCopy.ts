import { ServerError, ServerParseError } from '@apollo/client/errors'
import { isUnauthorizedError } from '../../data/apiClient.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { Outbox } from './outbox.ts'

/** `key` stays the same from the moment a row is added; `id` comes with the server's answer. */
export type DraftRow = AnyRecord & { key: string; id?: number; posId?: number; positionKind?: string }
export type DraftDocument = AnyRecord & { positionList: AnyRecord[] }

/** An answer to what the server would ask about a changed head: whether the positions follow. */
interface PromptResult {
  type: 'BZ_OBJECT_CHANGE_POSITIONS_COST_CENTER' | 'BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE'
  result: 'YES' | 'NO'
}

interface HeadChange {
  kind: 'head'
  values: AnyRecord
  answers: readonly PromptResult[]
}
interface EditChange {
  kind: 'edit'
  row: string
  values: AnyRecord
}
interface AddChange {
  kind: 'add'
  /** The key that the new row will keep. */
  row: string
  /** `positionKind`, and with it `articleId`, `bomStyle` and `defaultText`; the others are shown until the answer. */
  values: AnyRecord
  /** The row above which it stands; without it the last. */
  before?: string
}
/** The server makes all rows anew; only incoming invoices know it. */
interface RebuildChange {
  kind: 'rebuild'
  /** Those that go. */
  rows: readonly string[]
  /** From which documents the new ones come. */
  orders: readonly number[]
  deliveryNotes: readonly number[]
}
interface SaveChange {
  kind: 'save'
  /** What travels with it, in the server's words. */
  with: object
  signature: AnyRecord | null | undefined
  finish: (error: unknown, saved?: AnyRecord) => void
}

type DocumentChange =
  | HeadChange
  | EditChange
  | AddChange
  | { kind: 'move'; row: string; before?: string }
  | { kind: 'remove'; rows: readonly string[] }
  | RebuildChange
/** A repeated change may have arrived: only its answer was lost. */
export type Change = (DocumentChange | SaveChange) & { isRepeated?: boolean }

export type Send = (change: Change, confirmed: readonly DraftRow[]) => Promise<DraftDocument>
/** Values that the server has refused: they stay as typed, and go again with the next change or save. */
type Refused = { change: HeadChange | EditChange; error: unknown }

/** Until an edited row is left; whatever comes after it sends it, too. */
const UNTIL_LEFT = 2 ** 30
const HEAD_QUIET = 250
/** Then the change counts as refused: whatever comes after it must not wait for ever. */
const MOST_BREAKDOWNS = 5

/** A document as the server calculated it, with the changes on top that it has not confirmed yet. */
export class DraftCopy {
  /** The server's last answer, with what it did not know yet on top: the form follows it. */
  head: AnyRecord = {}
  rows: readonly DraftRow[] = []
  /** The head as it was stored last. */
  stored: AnyRecord
  /** Rows whose sums are being worked out, also those that go. */
  busy: ReadonlySet<string> = new Set()
  /** What the server said of the rows with values that it did not take; of the head under an empty key. */
  refusals: ReadonlyMap<string, unknown> = new Map()

  /** Undefined while it is to stay as it is stored. */
  #signature: AnyRecord | null | undefined
  #confirmed: readonly DraftRow[] = []
  #refused: readonly Refused[] = []
  /** How often the server has broken over the change that is on its way. */
  #breakdowns = 0
  #changes = 0
  #savedChanges = 0
  #listeners = createListeners()
  #outbox: Outbox<Change, DraftDocument>

  constructor(document: DraftDocument, send: Send) {
    this.stored = document
    this.#outbox = new Outbox<Change, DraftDocument>({
      send: (change) => send(change, this.#confirmed),
      quiet: ({ kind }) => (kind === 'head' ? HEAD_QUIET : kind === 'edit' ? UNTIL_LEFT : 0),
      join,
      answered: (change, answer) => {
        this.#breakdowns = 0
        if (change.kind === 'save') {
          this.stored = answer
          change.finish(undefined, answer)
        }
        if (change.kind === 'rebuild') this.#dropChangesOf(change.rows)
        this.#take(answer, change)
      },
      isUnanswered: (change, error) => {
        if (!isUnanswered(error) || (!isAway(error) && ++this.#breakdowns >= MOST_BREAKDOWNS)) return false
        // Whoever saves wants to know at once that it did not work.
        this.#stopSaves(error)
        if (change.kind === 'save') return false
        change.isRepeated = true
        return true
      },
      failed: (change, error) => {
        this.#breakdowns = 0
        if (change.kind === 'add') this.#dropChangesOf([change.row])
        if (change.kind === 'save') change.finish(error)
        const isValue = change.kind === 'head' || change.kind === 'edit'
        const isNewer = (next: Change) => isValue && subjectOf(next) === subjectOf(change)
        // Nothing is saved behind a change that did not arrive, unless newer values go before the save.
        if (this.#outbox.open.find((next) => next.kind === 'save' || isNewer(next))?.kind === 'save')
          this.#stopSaves(error)
        // They take along what was refused.
        const newer = this.#outbox.open.find(isNewer)
        if (newer) Object.assign(newer, join(change, newer))
        else if (isValue) this.#refused = [...this.#refused, { change, error }]
        this.#show()
      },
    })
    this.#take(document)
  }

  subscribe = this.#listeners.subscribe

  get isDirty() {
    return this.#changes > this.#savedChanges || this.#signature !== undefined
  }

  /** What stands under the document after the next save. */
  get signature(): AnyRecord | null {
    return (this.#signature === undefined ? this.stored.signature : this.#signature) ?? null
  }

  /** Takes a temporary file, or null for none. It waits here for the next save. */
  sign = (signature: AnyRecord | null) => {
    this.#signature = signature || this.stored.signature ? signature : undefined
    this.#show()
  }

  changeHead = (values: AnyRecord, answers: readonly PromptResult[] = []) =>
    this.change({ kind: 'head', values, answers })

  change = (change: DocumentChange) => {
    this.#changes++
    if ('rows' in change) this.#forgetRefused(change.rows)
    this.#outbox.add(this.#withRefused(change))
    this.#show()
  }

  /** The row that was edited is left. */
  leaveRow = () => this.#outbox.release()

  /** Rejects when the save or a change before it was refused; everything stays as typed then. */
  save(relations: object = {}): Promise<AnyRecord> {
    const refused = this.#refused
    this.#refused = []
    for (const { change } of refused) this.#outbox.add(change)
    const changes = this.#changes
    const signature = this.#signature
    return new Promise((resolve, reject) => {
      const finish = (error: unknown, saved: AnyRecord = {}) => {
        if (error) return reject(error)
        this.#savedChanges = changes
        if (this.#signature === signature) this.#signature = undefined
        resolve(saved)
      }
      this.#outbox.add({ kind: 'save', with: relations, signature, finish })
      this.#show()
    })
  }

  /** The form is closed: nobody waits for the changes any more. */
  close = () => this.#outbox.close()

  #stopSaves(error: unknown) {
    for (const change of this.#outbox.drop(({ kind }) => kind === 'save'))
      if (change.kind === 'save') change.finish(error)
  }

  /** The server does not know these rows, or no longer. */
  #dropChangesOf(rows: readonly string[]) {
    const isGone = (row: string) => rows.includes(row)
    this.#outbox.drop((next) => (next.kind === 'remove' ? next.rows.every(isGone) : 'row' in next && isGone(next.row)))
  }

  /** What was wrong in rows that go must not stop the save. */
  #forgetRefused(rows: readonly string[]) {
    const gone = new Set(rows.flatMap((row) => blockOf(this.rows, row).map(({ key }) => key)))
    this.#refused = this.#refused.filter(({ change }) => change.kind === 'head' || !gone.has(change.row))
  }

  /** Refused values are typed once: they go again when something else of the same row or of the head changes. */
  #withRefused(change: DocumentChange): Change {
    const subject = subjectOf(change)
    const earlier = this.#refused.filter((refused) => subjectOf(refused.change) === subject)
    if (subject === undefined || !earlier.length) return change
    this.#refused = this.#refused.filter((refused) => !earlier.includes(refused))
    return earlier.reduceRight<Change>((later, { change }) => join(change, later) ?? later, change)
  }

  #take({ positionList, ...head }: DraftDocument, change?: Change) {
    const known = new Map(this.#confirmed.map((row) => [row.id, row]))
    let newKey = change?.kind === 'add' ? change.row : undefined
    this.#confirmed = positionList.map((values) => {
      const old = known.get(values.id)
      const row: DraftRow = { ...values, key: old?.key ?? newKey ?? String(values.id) }
      if (!old) newKey = undefined
      // An unchanged row stays the same object and is not drawn again.
      return old && isEqual(old, row) ? old : row
    })
    const next = this.#open.reduce(
      (values, open) => (open.kind === 'head' ? withValues(values, open.values) : values),
      head,
    )
    if (!isEqual(next, this.head)) this.head = next
    this.#show()
  }

  /** Everything that lies on top of the server's answer. */
  get #open(): readonly Change[] {
    return [...this.#refused.map(({ change }) => change), ...this.#outbox.open]
  }

  #rowsWithNewSums(change: Change): readonly string[] {
    if (change.kind === 'head') return change.answers.some(isReprice) ? this.#confirmed.map(({ key }) => key) : []
    if (change.kind === 'edit' && Object.keys(change.values).every((field) => words.includes(field))) return []
    return 'row' in change ? [change.row] : 'rows' in change ? change.rows : []
  }

  #show() {
    this.rows = this.#open.reduce(withChange, this.#confirmed)
    this.busy = new Set(this.#outbox.open.flatMap((change) => this.#rowsWithNewSums(change)))
    this.refusals = new Map(this.#refused.map(({ change, error }) => [subjectOf(change)!, error]))
    this.#listeners.tell()
  }
}

/** The connection or the session is gone, or the server broken: it has not said what it thinks of the change. */
const isUnanswered = (error: unknown) =>
  isAway(error) || ServerParseError.is(error) || (ServerError.is(error) && error.statusCode >= 500)
/** Nothing is wrong with the change: it goes again until the connection is back, or the user has signed in anew. */
const isAway = (error: unknown) => error instanceof TypeError || isUnauthorizedError(error)

/** What a change of values is about: a row, or the head under an empty key. */
const subjectOf = (change: Change) => (change.kind === 'head' ? '' : change.kind === 'edit' ? change.row : undefined)

function join(last: Change, next: Change): Change | undefined {
  if (last.kind === 'head' && next.kind === 'head')
    return { ...next, values: withValues(last.values, next.values), answers: [...last.answers, ...next.answers] }
  if (last.kind === 'edit' && next.kind === 'edit' && last.row === next.row)
    return { ...next, values: { ...last.values, ...next.values } }
}

/** Of the head's custom fields only the changed ones are named. */
function withValues(head: AnyRecord, values: AnyRecord): AnyRecord {
  const changed: AnyRecord[] | undefined = values.customFieldList
  if (!changed) return { ...head, ...values }
  const keys = new Set(changed.map(({ key }) => String(key)))
  const others = (head.customFieldList ?? []).filter(({ key }: AnyRecord) => !keys.has(String(key)))
  return { ...head, ...values, customFieldList: [...others, ...changed] }
}

function withChange(rows: readonly DraftRow[], change: Change): readonly DraftRow[] {
  switch (change.kind) {
    case 'edit':
      return rows.map((row) => (row.key === change.row ? { ...row, ...change.values } : row))
    case 'add':
      return insert(rows, [{ ...change.values, key: change.row }], change.before)
    case 'move': {
      const block = blockOf(rows, change.row)
      return insert(without(rows, block), block, change.before)
    }
    case 'remove':
      return without(
        rows,
        change.rows.flatMap((key) => blockOf(rows, key)),
      )
    default:
      return rows
  }
}

const isReprice = ({ type }: PromptResult) => type === 'BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE'
/** They cost nothing. */
const words = ['longtext', 'shortText', 'internalText', 'unit', 'note', 'customFieldList']

const without = (rows: readonly DraftRow[], gone: readonly DraftRow[]) => rows.filter((row) => !gone.includes(row))

/** A bill of materials moves and goes with its parts. */
const blockOf = (rows: readonly DraftRow[], key: string) => {
  const head = rows.find((row) => row.key === key)
  return head ? rows.filter((row) => row === head || (head.id && row.posId === head.id)) : []
}

const insert = (rows: readonly DraftRow[], block: readonly DraftRow[], before?: string) => {
  const at = rows.findIndex((row) => row.key === before)
  return at < 0 ? [...rows, ...block] : [...rows.slice(0, at), ...block, ...rows.slice(at)]
}

/** The server counts a single row's new place without the row, a bill of materials' place with it. */
export const serverIndex = (rows: readonly DraftRow[], key: string, before?: string) => {
  const from = rows.findIndex((row) => row.key === key)
  const at = before === undefined ? rows.length : rows.findIndex((row) => row.key === before)
  return rows[from]?.positionKind === 'STUECKLISTE' || at <= from ? at : at - 1
}
