import type { AnyRecord } from '../../data/request.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { businessPartnerEntity } from '../../pickers/BusinessPartnerPicker.tsx'

export interface RelationType {
  id: number
  name: string
}

/** One direction of a relation. A new one only has a type. */
interface Connection {
  id?: number
  connection?: RelationType | null
}

interface Partner {
  id: number
  data: AnyRecord | null
}

/** Two business partners and the relation in both directions. */
export interface RelationPair {
  businessPartnerA?: Partner | null
  businessPartnerB?: Partner | null
  relation?: Connection | null
  reverseRelation?: Connection | null
}

/** The fields that tell which company a relation leads from and to. */
export const ends = {
  id: null,
  sdObjTypeA: null,
  sdObjMemberIdA: null,
  sdObjTypeB: null,
  sdObjMemberIdB: null,
} as const

/** Finds all relations of a company, in both directions. */
export const halvesOf = (partnerId: number) =>
  [{ $or: [{ sdObjMemberIdA: { $eq: partnerId } }, { sdObjMemberIdB: { $eq: partnerId } }] }] as const

/**
 * Finds the other direction of a relation. Two companies can have several relations; both directions of each were
 * stored together, so they have the same place in the order of the ids.
 */
export function reverseOf<Half extends AnyRecord>(half: Half, halves: readonly Half[]): Half | undefined {
  const start = ({ sdObjTypeA, sdObjMemberIdA }: Half) => `${sdObjTypeA} ${sdObjMemberIdA}`
  const end = ({ sdObjTypeB, sdObjMemberIdB }: Half) => `${sdObjTypeB} ${sdObjMemberIdB}`
  const between = (from: string, to: string) =>
    halves.filter((one) => start(one) === from && end(one) === to).sort((one, other) => one.id - other.id)
  const place = between(start(half), end(half)).findIndex(({ id }) => id === half.id)
  const reverses = between(end(half), start(half))
  return reverses[place] ?? reverses.at(-1)
}

export const isComplete = ({ businessPartnerA, businessPartnerB, relation, reverseRelation }: RelationPair) =>
  !!(businessPartnerA?.id && businessPartnerB?.id && relation?.connection && reverseRelation?.connection)

const sideB = ({ businessPartnerB }: RelationPair) => `${typeOf(businessPartnerB)} ${businessPartnerB?.id}`
export const typeOf = (partner?: Partner | null) => ObjectTypeByEntity[businessPartnerEntity(partner?.data)]

/** The changes of each direction, empty if there are none. A new partner clears the contact of the previous one. */
export function changesOf(pair: RelationPair, stored: RelationPair) {
  const { businessPartnerB: partner, relation, reverseRelation } = pair
  const isOther = sideB(pair) !== sideB(stored)
  const type = (now?: Connection | null, before?: Connection | null) =>
    now?.connection?.id !== before?.connection?.id && { connectionId: now?.connection?.id }
  return {
    forward: {
      ...(isOther && { sdObjMemberIdB: partner?.id, sdObjTypeB: typeOf(partner), contactIdB: 0 }),
      ...type(relation, stored.relation),
    },
    reverse: {
      ...(isOther && { sdObjMemberIdA: partner?.id, sdObjTypeA: typeOf(partner), contactIdA: 0 }),
      ...type(reverseRelation, stored.reverseRelation),
    },
  }
}

export const isChanged = (pair: RelationPair, stored: RelationPair) =>
  Object.values(changesOf(pair, stored)).some((changes) => Object.keys(changes).length > 0)
