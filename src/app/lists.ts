import type { TextKey } from '../i18n/texts.ts'
import { listScreen } from '../lists/listScreen.tsx'
import type { RecordKind } from '../model/kinds.ts'
import type { ListProps, Screen } from '../ui/screens/screens.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'

/** Makes a missing name a compile error: screens find the name of a kind by these keys. */
type Named<Kind extends string, List> =
  Extract<TextKey, `COMMON.${Uppercase<Kind>}` | `LIST.${Uppercase<Kind>}.TITLE`> extends never
    ? `COMMON.${Uppercase<Kind>} is missing among the texts`
    : List

/**
 * The list of each kind of record. Describe a new kind in `model/kinds.ts` first; the compiler then names the other
 * tables.
 */
export const lists: { [Kind in RecordKind]: Named<Kind, Screen<ListProps>> } = {
  customer: listScreen(() => import('../lists/crm/customers.tsx')),
  supplier: listScreen(() => import('../lists/crm/suppliers.tsx')),
  note: listScreen(() => import('../lists/activities/notes.tsx')),
  callMemo: listScreen(() => import('../lists/activities/callMemos.tsx')),
  task: listScreen(() => import('../lists/activities/tasks.tsx')),
  ticket: listScreen(() => import('../lists/activities/tickets.tsx')),
  checkList: listScreen(() => import('../lists/activities/checkLists.tsx')),
  appointment: listScreen(() => import('../lists/activities/appointments.tsx')),
  document: listScreen(() => import('../lists/documents/documents.tsx')),
  letter: listScreen(() => import('../lists/documents/letters.tsx')),
  eMail: listScreen(() => import('../lists/mail/eMails.tsx')),
  mailboxContent: lazyImport(() => import('../mail/mailbox/MailboxContentTable.tsx'), 'MailboxContentTable'),
  project: lazyImport(() => import('../lists/projects/ProjectList.tsx'), 'ProjectList'),
  salesOpportunities: listScreen(() => import('../lists/projects/salesOpportunities.tsx')),
  article: listScreen(() => import('../lists/articles/articles.tsx')),
  calculation: listScreen(() => import('../lists/erp/calculations.tsx')),
  offer: listScreen(() => import('../lists/erp/offers.tsx')),
  contract: listScreen(() => import('../lists/erp/contracts.tsx')),
  deliveryNote: listScreen(() => import('../lists/erp/deliveryNotes.tsx')),
  invoice: listScreen(() => import('../lists/erp/invoices.tsx')),
  ra: listScreen(() => import('../lists/erp/outgoingLedger.tsx')),
  demand: listScreen(() => import('../lists/erp/demands.tsx')),
  order: listScreen(() => import('../lists/erp/orders.tsx')),
  inboundDeliveryNote: listScreen(() => import('../lists/erp/inboundDeliveryNotes.tsx')),
  inboundInvoice: listScreen(() => import('../lists/erp/inboundInvoices.tsx')),
  productionContract: listScreen(() => import('../lists/erp/productionContracts.tsx')),
  visitationReport: listScreen(() => import('../lists/erp/visitationReports.tsx')),
  travelExpenses: listScreen(() => import('../lists/travel/travelExpenses.tsx')),
  travelReceipts: listScreen(() => import('../lists/travel/travelReceipts.tsx')),
  eMailTemplate: listScreen(() => import('../lists/templates/eMailTemplates.tsx')),
  eMailSignature: listScreen(() => import('../lists/templates/eMailSignatures.tsx')),
  textBuildingBlock: listScreen(() => import('../lists/templates/textBuildingBlocks.tsx')),
  wordDocumentTemplate: listScreen(() => import('../lists/templates/wordDocumentTemplates.tsx')),
  wordLetterTemplate: listScreen(() => import('../lists/templates/wordLetterTemplates.tsx')),
}
