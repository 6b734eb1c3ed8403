import { lazyImport, screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

const BusinessPartnerMask = screenImport(
  () => import('../crm/businessPartner/BusinessPartnerMask.tsx'),
  'BusinessPartnerMask',
)

const ContactMask = screenImport(() => import('../crm/contact/ContactMask.tsx'), 'ContactMask')

/** The edit form of each entity. */
export const masks: Screens['masks'] = {
  customer: BusinessPartnerMask,
  supplier: BusinessPartnerMask,
  contact: ContactMask,
}

export const MaskPlaceholder = lazyImport(() => import('../masks/MaskPlaceholder.tsx'), 'MaskPlaceholder')
