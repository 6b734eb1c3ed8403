import type { AnyRecord } from '../../data/request.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'

export interface RelationType {
  id: number
  name: string
}

interface Partner {
  id: number
  data: AnyRecord | null
}

/** Two business partners and the relation in both directions, which have an id and a type each. */
export interface RelationPair {
  id?: number
  reverseId?: number
  businessPartnerA?: Partner | null
  businessPartnerB?: Partner | null
  type?: RelationType | null
  reverseType?: RelationType | null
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
 * stored together, so their ids are neighbours. Some relations have lost one direction. Returns undefined if the other
 * direction is missing or could belong to another relation.
 */
export function reverseOf<Half extends AnyRecord>(half: Half, halves: readonly Half[]): Half | undefined {
  const between = halves
    .filter((one) => [way(half), wayBack(half)].includes(way(one)))
    .sort((one, other) => one.id - other.id)
  const neighbours = between.slice(1).flatMap((one, index) => {
    const before = between[index]!
    return isReverse(one, before) ? [[before, one] as const] : []
  })
  // With several equally near neighbours, the pairs depend on where the search begins.
  const [found, other] = [neighbours, neighbours.toReversed()].map((pairs) => partnerIn(nearestFirst(pairs), half.id))
  return found === other ? found : undefined
}

type Pair<Half> = readonly [Half, Half]

const nearestFirst = <Half extends AnyRecord>(pairs: readonly Pair<Half>[]) =>
  pairs.toSorted(([a, b], [c, d]) => b.id - a.id - (d.id - c.id))

/** Returns the other direction. Uses the pairs in the given order, and each direction in only one of them. */
function partnerIn<Half extends AnyRecord>(pairs: readonly Pair<Half>[], id: Half['id']): Half | undefined {
  const partners = new Map<Half, Half>()
  for (const [one, other] of pairs)
    if (!partners.has(one) && !partners.has(other)) partners.set(one, other).set(other, one)
  return [...partners].find(([one]) => one.id === id)?.[1]
}

/** Combines both directions of a relation. Returns undefined if it is not among the loaded ones. */
export function pairOf(id: number | undefined, halves: readonly (AnyRecord | null)[]): RelationPair | undefined {
  const loaded = halves.filter((half) => half !== null)
  const relation = loaded.find((half) => half.id === id)
  if (!relation) return undefined
  const { businessPartnerA, businessPartnerB, connection: type } = relation
  const reverse = reverseOf(relation, loaded)
  return { id, businessPartnerA, businessPartnerB, type, reverseId: reverse?.id, reverseType: reverse?.connection }
}

const way = (half: AnyRecord) => [half.sdObjTypeA, half.sdObjMemberIdA, half.sdObjTypeB, half.sdObjMemberIdB].join()
const wayBack = (half: AnyRecord) => [half.sdObjTypeB, half.sdObjMemberIdB, half.sdObjTypeA, half.sdObjMemberIdA].join()
const isReverse = (one: AnyRecord, other: AnyRecord) => way(one) === wayBack(other)

/** The name of what the user still has to choose. */
export function missingIn({ businessPartnerA, businessPartnerB, type, reverseType }: RelationPair) {
  if (!type || !reverseType) return 'COMMON.RELATION_TYPE'
  return businessPartnerA?.id && businessPartnerB?.id ? undefined : 'COMMON.BUSINESSPARTNER'
}

/** A new direction of a relation. */
export const directionOf = (from?: Partner | null, to?: Partner | null, type?: RelationType | null) => ({
  sdObjTypeA: typeOf(from),
  sdObjMemberIdA: from?.id,
  sdObjTypeB: typeOf(to),
  sdObjMemberIdB: to?.id,
  connectionId: type?.id,
})

const sideB = ({ businessPartnerB }: RelationPair) => `${typeOf(businessPartnerB)} ${businessPartnerB?.id}`
const typeOf = (partner?: Partner | null) => ObjectTypeByEntity[businessPartnerEntity(partner?.data)]

/**
 * The changes of each direction, empty if there are none. A new partner clears the contact of the previous one. A
 * direction that was missing is sent with all its values.
 */
export function changesOf(pair: RelationPair, stored: RelationPair) {
  const { businessPartnerA, businessPartnerB: partner, type, reverseType } = pair
  const isOther = sideB(pair) !== sideB(stored)
  const typeChange = (now?: RelationType | null, before?: RelationType | null) =>
    now?.id !== before?.id && { connectionId: now?.id }
  return {
    forward: {
      ...(isOther && { sdObjMemberIdB: partner?.id, sdObjTypeB: typeOf(partner), contactIdB: 0 }),
      ...typeChange(type, stored.type),
    },
    reverse:
      reverseType && !stored.reverseId
        ? directionOf(partner, businessPartnerA, reverseType)
        : {
            ...(isOther && { sdObjMemberIdA: partner?.id, sdObjTypeA: typeOf(partner), contactIdA: 0 }),
            ...typeChange(reverseType, stored.reverseType),
          },
  }
}

export const isChanged = (pair: RelationPair, stored: RelationPair) =>
  Object.values(changesOf(pair, stored)).some((changes) => Object.keys(changes).length > 0)
