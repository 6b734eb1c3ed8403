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
