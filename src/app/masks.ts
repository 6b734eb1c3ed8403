import { lazyImport, screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

const BusinessPartnerMask = screenImport(
  () => import('../crm/businessPartner/BusinessPartnerMask.tsx'),
  'BusinessPartnerMask',
)

const ContactMask = screenImport(() => import('../crm/contact/ContactMask.tsx'), 'ContactMask')
const NoteMask = screenImport(() => import('../crm/note/NoteMask.tsx'), 'NoteMask')

/** The edit form of each entity. */
export const masks: Screens['masks'] = {
  customer: BusinessPartnerMask,
  supplier: BusinessPartnerMask,
  contact: ContactMask,
  note: NoteMask,
}

export const MaskPlaceholder = lazyImport(() => import('../masks/MaskPlaceholder.tsx'), 'MaskPlaceholder')
