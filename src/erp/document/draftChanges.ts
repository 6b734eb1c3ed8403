import type { AnyRecord } from '../../data/request.ts'
import { isEqual } from '../../lib/equal.ts'
import { Unreadable } from '../grid/unreadable.ts'

/** `key` never changes after the row is added; `id` is missing until the server has answered. */
export type DraftRow = AnyRecord & { key: string; id?: number; posId?: number; positionKind?: string }
export type DraftDocument = AnyRecord & { positionList: AnyRecord[] }

/** Answers in advance what the server asks when the head changes: whether the positions change, too. */
export interface PromptResult {
  type: 'BZ_OBJECT_CHANGE_POSITIONS_COST_CENTER' | 'BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE'
  result: 'YES' | 'NO'
}

interface HeadChange {
  readonly kind: 'head'
  readonly values: AnyRecord
  readonly answers: readonly PromptResult[]
}
interface EditChange {
  readonly kind: 'edit'
  readonly row: string
  readonly values: AnyRecord
}
interface Place {
  /** The row above which a row is inserted; without it the row is the last. */
  readonly before?: string
  /** The rows above that place, nearest first. The row stays below the first that still exists. Set by `Draft`. */
  readonly above?: readonly string[]
}
export interface AddChange extends Place {
  readonly kind: 'add'
  /** The key of the new row. */
  readonly row: string
  /**
   * `positionKind`, with `articleId`, `bomStyle` and `defaultText`. Other values are only shown until the server
   * answers.
   */
  readonly values: AnyRecord
  /** Looks for the chosen article, and resolves to further `values`. The change is not sent before. */
  readonly find?: () => Promise<AnyRecord>
}
interface MoveChange extends Place {
  readonly kind: 'move'
  readonly row: string
}
interface RemoveChange {
  readonly kind: 'remove'
  readonly rows: readonly string[]
}
/** The server replaces the rows with new ones made from other documents. Only incoming invoices support this. */
interface RebuildChange {
  readonly kind: 'rebuild'
  /** The rows that are replaced. */
  readonly rows: readonly string[]
  /** The documents from which the new rows are made. */
  readonly orders: readonly number[]
  readonly deliveryNotes: readonly number[]
}
/** The changed files of a record, by kind of change. */
export type Relations = Readonly<Record<string, Readonly<Record<string, readonly unknown[]>>>>
export interface SaveChange {
  readonly kind: 'save'
  /** Further variables of the save operation. */
  readonly with: Relations
  readonly signature: AnyRecord | null | undefined
  readonly resolve: (saved: AnyRecord) => void
  readonly reject: (error: unknown) => void
  readonly onFoundLater: () => void
}

export type DocumentChange = HeadChange | EditChange | AddChange | MoveChange | RemoveChange | RebuildChange
export type Change = DocumentChange | SaveChange

export function hasUnreadable(change: Change) {
  if (!('values' in change)) return false
  const { customFieldList, ...values } = change.values
  const inCustomFields = (customFieldList ?? []).map(({ value }: AnyRecord) => value)
  return [...Object.values(values), ...inCustomFields].some((value) => value instanceof Unreadable)
}

/** Refuses a change without asking the server, with the reason to show. Can also reject the `found` of a new row. */
export class NotSent extends Error {}

/** What a change belongs to: the keys of its rows, or '' for the head. */
export function subjectsOf(change: Change): readonly string[] {
  if (change.kind === 'head') return ['']
  return change.kind === 'remove' ? change.rows : 'row' in change ? [change.row] : []
}

export function join(last: Change, next: Change): Change | undefined {
  if (last.kind === 'head' && next.kind === 'head')
    return { ...next, values: withValues(last.values, next.values), answers: [...last.answers, ...next.answers] }
  if (last.kind === 'edit' && next.kind === 'edit' && last.row === next.row)
    return { ...next, values: { ...withoutCalculated(last.values, next.values), ...next.values } }
}

/** The server calculates the net and gross amount of a booking from each other, so only the one typed last is sent. */
function withoutCalculated(values: AnyRecord, next: AnyRecord): AnyRecord {
  const rest = { ...values }
  if ('valueNet' in next) delete rest.proportionDM
  if ('proportionDM' in next) delete rest.valueNet
  return rest
}

/** `customFieldList` only names the changed fields, so the others are kept. */
export function withValues(head: AnyRecord, values: AnyRecord): AnyRecord {
  const changed: AnyRecord[] | undefined = values.customFieldList
  if (!changed) return { ...head, ...values }
  const keys = new Set(changed.map(({ key }) => String(key)))
  const others = (head.customFieldList ?? []).filter(({ key }: AnyRecord) => !keys.has(String(key)))
  return { ...head, ...values, customFieldList: [...others, ...changed] }
}

export function withChange(rows: readonly DraftRow[], change: Change): readonly DraftRow[] {
  switch (change.kind) {
    case 'edit':
      return rows.map((row) => (row.key === change.row ? { ...row, ...change.values } : row))
    case 'add': {
      // The server may have added the row without an answer.
      if (rows.some(({ key }) => key === change.row)) return rows
      return rows.toSpliced(indexOf(rows, change), 0, { ...change.values, key: change.row })
    }
    case 'move': {
      const block = blockOf(rows, change.row)
      const others = without(rows, block)
      return others.toSpliced(indexOf(others, change), 0, ...block)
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

/** The keys of the rows whose sums the server calculates after a change. */
export function rowsWithNewSums(change: Change, rows: readonly DraftRow[]): readonly string[] {
  if (change.kind === 'head') return change.answers.some(isReprice) ? rows.map(({ key }) => key) : []
  if (change.kind === 'edit' && Object.keys(change.values).every((field) => words.includes(field))) return []
  return 'row' in change ? [change.row] : 'rows' in change ? change.rows : []
}

const isReprice = ({ type }: PromptResult) => type === 'BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE'
/** Fields that do not affect sums. */
const words = ['longtext', 'shortText', 'internalText', 'unit', 'note', 'customFieldList']

const without = (rows: readonly DraftRow[], gone: readonly DraftRow[]) => rows.filter((row) => !gone.includes(row))

/** A row with its parts: a bill of materials is moved and removed as a whole. */
export const blockOf = (rows: readonly DraftRow[], key: string) => {
  const head = rows.find((row) => row.key === key)
  return head ? rows.filter((row) => row === head || (head.id && row.posId === head.id)) : []
}

function indexOf(rows: readonly DraftRow[], { above = [], before }: Place) {
  const places = new Map(rows.map(({ key }, index) => [key, index]))
  const nearest = above.find((key) => places.has(key))
  if (nearest === undefined) return 0
  let at = places.get(nearest)! + 1
  // The server may have added parts with the row above since then.
  while (rows[at]?.key.startsWith(`${nearest}.`) && rows[at]!.key !== before) at++
  return at
}

/** Names the place of a new or moved row by the rows above it, because the row below may be refused or removed. */
export function placed<C extends AddChange | MoveChange>(change: C, rows: readonly DraftRow[]): C {
  const keys = without(rows, blockOf(rows, change.row)).map(({ key }) => key)
  const at = change.before === undefined ? -1 : keys.indexOf(change.before)
  return { ...change, above: keys.slice(0, at < 0 ? undefined : at).reverse() }
}

/** Names the place of a new row as it is shown now. */
export const placedAsShown = (change: AddChange, rows: readonly DraftRow[]) =>
  placed({ ...change, before: rows[rows.findIndex(({ key }) => key === change.row) + 1]?.key }, rows)

/** The part of a change that the server has not applied yet. `rows` are those of its last answer. */
export function missingOf(change: Change, rows: readonly DraftRow[]): Change | undefined {
  const isThere = (row: string) => rows.some(({ key }) => key === row)
  if ('row' in change && isThere(change.row) === (change.kind === 'add')) return undefined
  if (change.kind === 'remove') {
    const left = change.rows.filter(isThere)
    return left.length ? { ...change, rows: left } : undefined
  }
  if (change.kind !== 'add' && change.kind !== 'move') return change
  // The server needs the place as the row below.
  const others = without(rows, blockOf(rows, change.row))
  return { ...change, before: others[indexOf(others, change)]?.key }
}

/** Gives the rows of an answer the keys that they had `before`. `added` are the keys of new rows without an answer. */
export function withKeys(
  positions: readonly AnyRecord[],
  before: readonly DraftRow[],
  added: readonly string[],
  change?: Change,
): readonly DraftRow[] {
  const known = new Map(before.map((row) => [row.id, row]))
  const open = new Set(change?.kind === 'add' ? [...added, change.row] : added)
  // Some positions have no `localId`. Only one row is added at a time, and its parts follow it.
  const isNamed = positions.some(({ localId }) => open.has(localId))
  let newKey = change?.kind === 'add' && !isNamed ? change.row : undefined
  let parts = 0
  // The keys of parts do not contain their ids, because the ids can be different in a new draft.
  const keyOfPart = () => (change?.kind === 'add' ? `${change.row}.${++parts}` : undefined)
  return positions.map((values, index) => {
    // A save can replace the ids.
    const old = known.get(values.id) ?? (change?.kind === 'save' ? before[index] : undefined)
    const isAdded = !old && open.delete(values.localId)
    const key = old?.key ?? (isAdded ? values.localId : newKey) ?? keyOfPart() ?? String(values.id)
    if (!old && !isAdded) newKey = undefined
    const row: DraftRow = { ...values, key }
    // Unchanged rows stay the same object, so they are not redrawn.
    return old && isEqual(old, row) ? old : row
  })
}

/** The server counts the new index of a single row without that row, but that of a bill of materials with it. */
export const serverIndex = (rows: readonly DraftRow[], key: string, before?: string) => {
  const from = rows.findIndex((row) => row.key === key)
  const at = before === undefined ? rows.length : rows.findIndex((row) => row.key === before)
  return rows[from]?.positionKind === 'STUECKLISTE' || at <= from ? at : at - 1
}
