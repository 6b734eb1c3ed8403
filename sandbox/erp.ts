// Common functions of all trade documents, and the conversion from one kind to another.
import { type DocumentKind, documentKinds as kinds } from '../src/model/documentKinds.ts'
import { recordKinds } from '../src/model/kinds.ts'
import { definitionOf, inServerWords } from './model.ts'
import { sumsOf } from './positions.ts'
import type { Row } from './store.ts'

/** The server's names of the document kinds. */
export type DocumentType = (typeof recordKinds)[DocumentKind]['objectType']

/** The kinds of documents by the server's names. */
export const documentKinds: Record<string, DocumentKind> = Object.fromEntries(
  kinds.map((kind) => [recordKinds[kind].objectType, kind]),
)

/**
 * The sums in the header of a document. In demands, the field that is otherwise "prices include tax" contains the gross
 * amount.
 */
export function headSums(kind: string, positions: Row[]) {
  const { value, grossValue } = sumsOf(positions)
  return inServerWords(kind, { value, grossValue, gross: kind === 'demand' ? grossValue : false })
}

// Fields that are not copied to another document.
const ownFields = new Set(
  `id number date insertTime updateTime createdByLoginId createdByUserCode frozen isClosed contractNumber contractDate
  declined paid ra shopApproved bookingDate status1 status2 status3 status4 status5 lookupId`.split(/\s+/),
)

/**
 * Creates a document with the header and positions of another one, of any kind. Each position refers to its original.
 */
export function successor(
  from: string,
  to: string,
  source: Row,
  more: Record<string, unknown>,
  nextNumber: () => number,
) {
  const theirs = definitionOf(from).fieldDefinitions
  const head = Object.fromEntries(
    Object.entries(definitionOf(to).fieldDefinitions).flatMap(([name, { alias, entity }]) =>
      entity || ownFields.has(name) || !theirs[name] ? [] : [[alias, source[theirs[name].alias]]],
    ),
  )
  const codes = new Map<unknown, number>()
  const __typename = to === 'inboundDeliveryNote' ? 'Wareneingang' : 'Position'
  const positionen = ((source.positionen ?? []) as Row[]).map((position) => {
    const code = nextNumber()
    codes.set(position.code, code)
    const posCode = codes.get(position.posCode) ?? 0
    return { ...position, __typename, code, posCode, altId: undefined, originalCode: position.code }
  })
  return { ...head, sprache: source.sprache, ...inServerWords(to, more), positionen }
}
