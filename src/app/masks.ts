import { lazy } from 'react'
import type { Screens } from '../ui/screens.tsx'

const BusinessPartnerMask = lazy(async () => ({
  default: (await import('../crm/businessPartner/BusinessPartnerMask.tsx')).BusinessPartnerMask,
}))

/** The edit form of each entity, loaded when it first opens. */
export const masks: Screens['masks'] = { customer: BusinessPartnerMask, supplier: BusinessPartnerMask }

export const MaskPlaceholder = lazy(async () => ({
  default: (await import('../masks/MaskPlaceholder.tsx')).MaskPlaceholder,
}))
