import { ServerError, ServerParseError } from '@apollo/client/errors'
import { isUnauthorizedError } from '../../data/apiClient.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { Outbox } from './outbox.ts'

/** `key` never changes after the row is added; `id` is missing until the server has answered. */
export type DraftRow = AnyRecord & { key: string; id?: number; posId?: number; positionKind?: string }
export type DraftDocument = AnyRecord & { positionList: AnyRecord[] }

/** Answers in advance what the server asks when the head changes: whether the positions change, too. */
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
  /** The key of the new row. */
  row: string
  /**
   * `positionKind`, with `articleId`, `bomStyle` and `defaultText`. Other values are only shown until the server
   * answers.
   */
  values: AnyRecord
  /** The row above which the new row is inserted; without it the new row is the last. */
  before?: string
}
/** The server replaces the rows with new ones made from other documents. Only incoming invoices support this. */
interface RebuildChange {
  kind: 'rebuild'
  /** The rows that are replaced. */
  rows: readonly string[]
  /** The documents from which the new rows are made. */
  orders: readonly number[]
  deliveryNotes: readonly number[]
}
interface SaveChange {
  kind: 'save'
  /** Further variables of the save operation. */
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
/** `isRepeated`: the server may already have applied the change, if only its answer was lost. */
export type Change = (DocumentChange | SaveChange) & { isRepeated?: boolean }

export type Send = (change: Change, confirmed: readonly DraftRow[]) => Promise<DraftDocument>
/** Values that the server refused. They stay in the form, and are sent again with the next change or save. */
type Refused = { change: HeadChange | EditChange; error: unknown }

/** The delay of an edited row: it is sent when the user leaves it or makes another change. */
const UNTIL_LEFT = 2 ** 30
const HEAD_QUIET = 250
/** After this many server errors a change counts as refused, so that it does not block later changes. */
const MOST_BREAKDOWNS = 5

/** A document as calculated by the server, with the unconfirmed changes on top. */
export class DraftCopy {
  /** The head in the server's last answer, with the unconfirmed changes on top. The form shows it. */
  head: AnyRecord = {}
  rows: readonly DraftRow[] = []
  /** The head as last saved. */
  stored: AnyRecord
  /** Keys of the rows whose sums the server is calculating, including rows that are being removed. */
  busy: ReadonlySet<string> = new Set()
  /** The server's errors for refused values by row key; '' is the key of the head. */
  refusals: ReadonlyMap<string, unknown> = new Map()

  /** Undefined if the stored signature is unchanged. */
  #signature: AnyRecord | null | undefined
  #confirmed: readonly DraftRow[] = []
  #refused: readonly Refused[] = []
  /** How often the current change has failed with a server error. */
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
        // A save fails at once, so that the user learns of it.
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
        // A save must not follow a failed change, unless newer values of the same row or head are sent before it.
        if (this.#outbox.open.find((next) => next.kind === 'save' || isNewer(next))?.kind === 'save')
          this.#stopSaves(error)
        // The newer values are sent together with the refused ones.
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
    if ('rows' in change) this.#forgetRefused(change.rows)
    this.#outbox.add(this.#withRefused(change))
    this.#show()
  }

  /** Sends the edited row when the user leaves it. */
  leaveRow = () => this.#outbox.release()

  /** Rejects if the server refuses the save or a change before it. The typed values stay. */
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

  /** Stops sending changes when the form closes. */
  close = () => this.#outbox.close()

  #stopSaves(error: unknown) {
    for (const change of this.#outbox.drop(({ kind }) => kind === 'save'))
      if (change.kind === 'save') change.finish(error)
  }

  /** Drops unsent changes of rows that do not exist on the server. */
  #dropChangesOf(rows: readonly string[]) {
    const isGone = (row: string) => rows.includes(row)
    this.#outbox.drop((next) => (next.kind === 'remove' ? next.rows.every(isGone) : 'row' in next && isGone(next.row)))
  }

  /** Forgets refused values of rows that are being removed, because they would block the save. */
  #forgetRefused(rows: readonly string[]) {
    const gone = new Set(rows.flatMap((row) => blockOf(this.rows, row).map(({ key }) => key)))
    this.#refused = this.#refused.filter(({ change }) => change.kind === 'head' || !gone.has(change.row))
  }

  /** Adds the refused values of the same row or head, so that the user need not type them again. */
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
      // Unchanged rows stay the same object, so they are not redrawn.
      return old && isEqual(old, row) ? old : row
    })
    const next = this.#open.reduce(
      (values, open) => (open.kind === 'head' ? withValues(values, open.values) : values),
      head,
    )
    if (!isEqual(next, this.head)) this.head = next
    this.#show()
  }

  /** All changes that are not part of the server's answer yet. */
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

/** Whether the server did not process the change: the connection or session is gone, or the server failed. */
const isUnanswered = (error: unknown) =>
  isAway(error) || ServerParseError.is(error) || (ServerError.is(error) && error.statusCode >= 500)
/** Whether the connection or session is gone. The change is repeated until the user is online or signed in again. */
const isAway = (error: unknown) => error instanceof TypeError || isUnauthorizedError(error)

/** What a change of values belongs to: the key of a row, or '' for the head. */
const subjectOf = (change: Change) => (change.kind === 'head' ? '' : change.kind === 'edit' ? change.row : undefined)

function join(last: Change, next: Change): Change | undefined {
  if (last.kind === 'head' && next.kind === 'head')
    return { ...next, values: withValues(last.values, next.values), answers: [...last.answers, ...next.answers] }
  if (last.kind === 'edit' && next.kind === 'edit' && last.row === next.row)
    return { ...next, values: { ...last.values, ...next.values } }
}

/** `customFieldList` only names the changed fields, so the others are kept. */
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
/** Fields that do not affect sums. */
const words = ['longtext', 'shortText', 'internalText', 'unit', 'note', 'customFieldList']

const without = (rows: readonly DraftRow[], gone: readonly DraftRow[]) => rows.filter((row) => !gone.includes(row))

/** A row with its parts: a bill of materials is moved and removed as a whole. */
const blockOf = (rows: readonly DraftRow[], key: string) => {
  const head = rows.find((row) => row.key === key)
  return head ? rows.filter((row) => row === head || (head.id && row.posId === head.id)) : []
}

const insert = (rows: readonly DraftRow[], block: readonly DraftRow[], before?: string) => {
  const at = rows.findIndex((row) => row.key === before)
  return at < 0 ? [...rows, ...block] : [...rows.slice(0, at), ...block, ...rows.slice(at)]
}

/** The server counts the new index of a single row without that row, but that of a bill of materials with it. */
export const serverIndex = (rows: readonly DraftRow[], key: string, before?: string) => {
  const from = rows.findIndex((row) => row.key === key)
  const at = before === undefined ? rows.length : rows.findIndex((row) => row.key === before)
  return rows[from]?.positionKind === 'STUECKLISTE' || at <= from ? at : at - 1
}
