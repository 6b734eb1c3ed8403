import { useMemo } from 'react'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { ends, halvesOf, pairOf, type RelationPair } from './relationPair.ts'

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

/** Requests all relations of a company, with both of their companies. */
export const relationsOf = (partnerId: number) =>
  ({ entity: 'addressConnection', data: connectionFields, filter: halvesOf(partnerId) }) as const

/** Loads the relation to edit, or the first partner of a new one. Empty until everything is loaded. */
export function useRelationFormData(request: RelationRequest): RelationPair {
  const { businessPartnerId, relationId, isCreateMode } = request
  const { data: partners } = useDataProvider(
    {
      entity: businessPartnerEntity(request),
      data: partnerFields,
      filter: [{ id: { $eq: businessPartnerId } }],
      skip: !isCreateMode,
    },
    1,
  )
  const { data: halves } = useDataProvider(
    { ...relationsOf(businessPartnerId), live: true, skip: isCreateMode || relationId === undefined },
    WHOLE_LIST,
  )
  const [partner] = partners
  return useMemo(() => {
    if (isCreateMode) return partner ? { businessPartnerA: { id: partner.id, data: partner } } : {}
    return pairOf(relationId, halves) ?? {}
  }, [isCreateMode, partner, relationId, halves])
}
