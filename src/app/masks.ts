import { lazyImport, screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

const BusinessPartnerMask = screenImport(
  () => import('../crm/businessPartner/BusinessPartnerMask.tsx'),
  'BusinessPartnerMask',
)

/** The edit form of each entity. */
export const masks: Screens['masks'] = { customer: BusinessPartnerMask, supplier: BusinessPartnerMask }

export const MaskPlaceholder = lazyImport(() => import('../masks/MaskPlaceholder.tsx'), 'MaskPlaceholder')
