import { each } from '../lib/each.ts'
import { documentKinds } from '../model/documentKinds.ts'
import type { Screens } from '../ui/screens/screens.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'

const ActivityMask = lazyImport(() => import('../crm/activities/ActivityMask.tsx'), 'ActivityMask')
const BusinessPartnerMask = lazyImport(
  () => import('../crm/businessPartner/BusinessPartnerMask.tsx'),
  'BusinessPartnerMask',
)
const DocumentMask = lazyImport(() => import('../crm/document/DocumentMask.tsx'), 'DocumentMask')
const ProjectTimeMask = lazyImport(() => import('../time/project/ProjectTimeMask.tsx'), 'ProjectTimeMask')
const TradeDocumentMask = lazyImport(() => import('../erp/document/TradeDocumentMask.tsx'), 'TradeDocumentMask')

/** The edit form of each entity. Without one, links open `MaskPlaceholder` and lists neither add nor edit. */
export const masks: Screens['masks'] = {
  appointment: lazyImport(() => import('../calendar/appointment/AppointmentMask.tsx'), 'AppointmentMask'),
  customer: BusinessPartnerMask,
  supplier: BusinessPartnerMask,
  contact: lazyImport(() => import('../crm/contact/ContactMask.tsx'), 'ContactMask'),
  eMail: lazyImport(() => import('../mail/form/EmailMask.tsx'), 'EmailMask'),
  eMailSignature: lazyImport(() => import('../mail/templates/EmailSignatureMask.tsx'), 'EmailSignatureMask'),
  eMailTemplate: lazyImport(() => import('../mail/templates/EmailTemplateMask.tsx'), 'EmailTemplateMask'),
  callMemo: ActivityMask,
  document: DocumentMask,
  letter: DocumentMask,
  note: ActivityMask,
  project: lazyImport(() => import('../crm/project/ProjectMask.tsx'), 'ProjectMask'),
  salesOpportunities: lazyImport(() => import('../crm/opportunity/OpportunityMask.tsx'), 'OpportunityMask'),
  task: ActivityMask,
  ticket: lazyImport(() => import('../crm/ticket/TicketMask.tsx'), 'TicketMask'),
  timeTracking: ProjectTimeMask,
  // Links from the overview of a day use this entity for its entries.
  timeTrackingOverviewItem: ProjectTimeMask,
  textBuildingBlock: lazyImport(() => import('../crm/textBlock/TextBuildingBlockMask.tsx'), 'TextBuildingBlockMask'),
  travelReceipts: lazyImport(() => import('../crm/travelReceipt/TravelReceiptMask.tsx'), 'TravelReceiptMask'),
  vacationRequest: lazyImport(() => import('../time/absences/VacationRequestDialog.tsx'), 'VacationRequestMask'),
  ...each(documentKinds, TradeDocumentMask),
  inboundInvoice: lazyImport(() => import('../erp/inboundInvoice/InboundInvoiceMask.tsx'), 'InboundInvoiceMask'),
}

export const MaskPlaceholder = lazyImport(() => import('../masks/frame/MaskPlaceholder.tsx'), 'MaskPlaceholder')
