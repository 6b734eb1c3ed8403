import { erpEntityTypes } from '../data/deleting.ts'
import { screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

const BusinessPartnerPreview = screenImport(
  () => import('../previews/BusinessPartnerPreview.tsx'),
  'BusinessPartnerPreview',
)
const ErpDocumentPreview = screenImport(() => import('../previews/ErpDocumentPreview.tsx'), 'ErpDocumentPreview')
const NotePreview = screenImport(() => import('../previews/NotePreview.tsx'), 'NotePreview')

/** What is shown of selected records beside their list. */
export const previews: Screens['previews'] = {
  ...Object.fromEntries(erpEntityTypes.map((entity) => [entity, ErpDocumentPreview])),
  customer: BusinessPartnerPreview,
  supplier: BusinessPartnerPreview,
  note: NotePreview,
  callMemo: NotePreview,
  task: screenImport(() => import('../previews/TaskPreview.tsx'), 'TaskPreview'),
  checkList: screenImport(() => import('../previews/CheckListPreview.tsx'), 'CheckListPreview'),
  visitationReport: screenImport(() => import('../previews/VisitationReportPreview.tsx'), 'VisitationReportPreview'),
  appointment: screenImport(() => import('../previews/AppointmentPreview.tsx'), 'AppointmentPreview'),
}
