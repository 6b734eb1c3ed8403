import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { RelationPair } from './relationPair.ts'

export interface RelationRequest {
  /** The partner whose relations are edited. */
  businessPartnerId: number
  businessPartnerType: 'KUNDE' | 'LIEFERANT'
  /** The relation that is edited; undefined for a new one. */
  relationId?: number
  isCreateMode: boolean
}

const partnerFields = { id: null, name: null, website: null } as const
const businessPartner = { id: null, data: { customer: partnerFields, supplier: partnerFields } } as const
const connectionFields = {
  id: null,
  sdObjTypeA: null,
  sdObjMemberIdA: null,
  sdObjTypeB: null,
  sdObjMemberIdB: null,
  connectionId: null,
  connection: { id: null, name: null },
  businessPartnerA: businessPartner,
  businessPartnerB: businessPartner,
} as const

/** Loads the relation to edit, or the first partner of a new one. Empty until everything is loaded. */
export function useRelationFormData(request: RelationRequest): RelationPair {
  const { businessPartnerId, businessPartnerType, relationId, isCreateMode } = request
  const { data: partners } = useDataProvider(
    {
      entity: businessPartnerType === 'KUNDE' ? 'customer' : 'supplier',
      data: partnerFields,
      filter: [{ id: { $eq: businessPartnerId } }],
    },
    !isCreateMode,
    1,
  )
  const { data: connections } = useDataProvider(
    { entity: 'addressConnection', data: connectionFields, filter: [{ id: { $eq: relationId } }] },
    isCreateMode || relationId === undefined,
    1,
  )
  const [relation] = connections
  const { data: reverses } = useDataProvider(
    {
      entity: 'addressConnection',
      data: connectionFields,
      filter: [
        { sdObjTypeB: { $eq: relation?.sdObjTypeA } },
        { sdObjMemberIdB: { $eq: relation?.sdObjMemberIdA } },
        { sdObjTypeA: { $eq: relation?.sdObjTypeB } },
        { sdObjMemberIdA: { $eq: relation?.sdObjMemberIdB } },
      ],
    },
    !relation,
    1,
  )
  const [partner] = partners
  const [reverse] = reverses
  return useMemo(() => {
    if (isCreateMode) return partner ? { businessPartnerA: { id: partner.id, data: partner } } : {}
    if (!relation) return {}
    const { businessPartnerA, businessPartnerB } = relation
    return { businessPartnerA, businessPartnerB, relation, reverseRelation: reverse }
  }, [isCreateMode, partner, relation, reverse])
}
