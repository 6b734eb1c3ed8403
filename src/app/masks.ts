import { lazyImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

const AppointmentMask = lazyImport(() => import('../calendar/appointment/AppointmentMask.tsx'), 'AppointmentMask')
const BusinessPartnerMask = lazyImport(
  () => import('../crm/businessPartner/BusinessPartnerMask.tsx'),
  'BusinessPartnerMask',
)

const ContactMask = lazyImport(() => import('../crm/contact/ContactMask.tsx'), 'ContactMask')
const DocumentMask = lazyImport(() => import('../erp/document/DocumentMask.tsx'), 'DocumentMask')
const EmailMask = lazyImport(() => import('../mail/form/EmailMask.tsx'), 'EmailMask')
const NoteMask = lazyImport(() => import('../crm/note/NoteMask.tsx'), 'NoteMask')

/** The edit form of each entity. */
export const masks: Screens['masks'] = {
  appointment: AppointmentMask,
  customer: BusinessPartnerMask,
  supplier: BusinessPartnerMask,
  contact: ContactMask,
  eMail: EmailMask,
  eMailSignature: lazyImport(() => import('../mail/templates/EmailSignatureMask.tsx'), 'EmailSignatureMask'),
  eMailTemplate: lazyImport(() => import('../mail/templates/EmailTemplateMask.tsx'), 'EmailTemplateMask'),
  note: NoteMask,
  calculation: DocumentMask,
  offer: DocumentMask,
  contract: DocumentMask,
  order: DocumentMask,
  demand: DocumentMask,
  deliveryNote: DocumentMask,
  inboundDeliveryNote: DocumentMask,
  invoice: DocumentMask,
}

export const MaskPlaceholder = lazyImport(() => import('../masks/MaskPlaceholder.tsx'), 'MaskPlaceholder')
