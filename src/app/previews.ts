import { each } from '../lib/each.ts'
import type { RecordKind } from '../model/kinds.ts'
import { erpEntityTypes } from '../model/objectTypes.ts'
import type { PreviewProps, Screen } from '../ui/screens/screens.tsx'
import { lazyImport, screenImport } from '../ui/waiting/lazy.tsx'

const BusinessPartnerPreview = screenImport(
  () => import('../crm/infoPanel/BusinessPartnerPreview.tsx'),
  'BusinessPartnerPreview',
)
const ErpDocumentPreview = lazyImport(() => import('../previews/ErpDocumentPreview.tsx'), 'ErpDocumentPreview')
const MailTextPreview = lazyImport(() => import('../previews/MailTextPreview.tsx'), 'MailTextPreview')
const NotePreview = lazyImport(() => import('../previews/NotePreview.tsx'), 'NotePreview')
const TemplatePreview = lazyImport(() => import('../previews/TemplatePreview.tsx'), 'TemplatePreview')

/** The preview of each kind of record, shown beside its list. Mailboxes show their mails themselves. */
export const previews: Record<Exclude<RecordKind, 'mailboxContent'>, Screen<PreviewProps>> = {
  ...each(erpEntityTypes, ErpDocumentPreview),
  productionContract: lazyImport(
    () => import('../previews/ProductionContractPreview.tsx'),
    'ProductionContractPreview',
  ),
  customer: BusinessPartnerPreview,
  supplier: BusinessPartnerPreview,
  project: lazyImport(() => import('../crm/infoPanel/ProjectPreview.tsx'), 'ProjectPreview'),
  note: NotePreview,
  callMemo: NotePreview,
  task: lazyImport(() => import('../previews/TaskPreview.tsx'), 'TaskPreview'),
  checkList: lazyImport(() => import('../previews/CheckListPreview.tsx'), 'CheckListPreview'),
  visitationReport: lazyImport(() => import('../previews/VisitationReportPreview.tsx'), 'VisitationReportPreview'),
  document: lazyImport(() => import('../previews/DocumentPreview.tsx'), 'DocumentPreview'),
  letter: lazyImport(() => import('../previews/LetterPreview.tsx'), 'LetterPreview'),
  eMailSignature: MailTextPreview,
  eMailTemplate: MailTextPreview,
  eMail: lazyImport(() => import('../mail/preview/EmailPreview.tsx'), 'EmailPreview'),
  wordDocumentTemplate: TemplatePreview,
  wordLetterTemplate: TemplatePreview,
  ticket: lazyImport(() => import('../previews/TicketPreview.tsx'), 'TicketPreview'),
  salesOpportunities: lazyImport(
    () => import('../previews/opportunity/SalesOpportunityPreview.tsx'),
    'SalesOpportunityPreview',
  ),
  travelExpenses: lazyImport(() => import('../previews/TravelExpensesPreview.tsx'), 'TravelExpensesPreview'),
  travelReceipts: lazyImport(() => import('../previews/TravelReceiptPreview.tsx'), 'TravelReceiptPreview'),
  textBuildingBlock: lazyImport(() => import('../previews/TextBuildingBlockPreview.tsx'), 'TextBuildingBlockPreview'),
  article: lazyImport(() => import('../previews/ArticlePreview.tsx'), 'ArticlePreview'),
  appointment: lazyImport(() => import('../previews/AppointmentPreview.tsx'), 'AppointmentPreview'),
}
