import { useMemo } from 'react'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { ends, halvesOf, type RelationPair, reverseOf } from './relationPair.ts'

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
  ...ends,
  connectionId: null,
  connection: { id: null, name: null },
  businessPartnerA: businessPartner,
  businessPartnerB: businessPartner,
} as const

/** Loads the relation to edit, or the first partner of a new one. Empty until everything is loaded. */
export function useRelationFormData(request: RelationRequest): RelationPair {
  const { businessPartnerId, relationId, isCreateMode } = request
  const { data: partners } = useDataProvider(
    {
      entity: businessPartnerEntity(request),
      data: partnerFields,
      filter: [{ id: { $eq: businessPartnerId } }],
    },
    !isCreateMode,
    1,
  )
  const { data: halves } = useDataProvider(
    { entity: 'addressConnection', data: connectionFields, filter: halvesOf(businessPartnerId) },
    isCreateMode || relationId === undefined,
    WHOLE_LIST,
  )
  const [partner] = partners
  return useMemo(() => {
    if (isCreateMode) return partner ? { businessPartnerA: { id: partner.id, data: partner } } : {}
    const loaded = halves.filter((half) => half !== null)
    const relation = loaded.find(({ id }) => id === relationId)
    if (!relation) return {}
    const { businessPartnerA, businessPartnerB } = relation
    return { businessPartnerA, businessPartnerB, relation, reverseRelation: reverseOf(relation, loaded) }
  }, [isCreateMode, partner, relationId, halves])
}
