import type { TextKey } from '../../i18n/texts.ts'
import { type KindDescription, type RecordKind, recordKindNames, recordKinds } from '../../model/kinds.ts'

interface NavigationTab {
  name: TextKey
  /** Only master users can open its links. Others can see them. */
  adminRightsNeeded?: boolean
  groups: NavigationGroup[]
}
interface NavigationGroup {
  name: TextKey
  subgroups: NavigationSubgroup[]
}
interface NavigationSubgroup {
  name?: TextKey
  links: NavigationLink[]
}
export interface NavigationLink {
  name: TextKey
  href: string
}

const pages = (paths: Partial<Record<TextKey, string>>): NavigationLink[] =>
  Object.entries(paths).map(([name, href]) => ({ name: name as TextKey, href }))

/** The name of each list in the menus. */
const listNames: Record<RecordKind, TextKey> = {
  task: 'MORE.TASKS',
  checkList: 'MORE.CHECKLISTS',
  callMemo: 'MORE.MEMOS',
  note: 'MORE.NOTES',
  appointment: 'MORE.APPOINTMENS',
  ticket: 'MORE.TICKETS',
  salesOpportunities: 'COMMON.SALESOPPORTUNITIES_plural',
  visitationReport: 'MORE.VISITATIONREPORTS',
  letter: 'MORE.LETTERS',
  document: 'MORE.DOCUMENTS',
  eMail: 'MORE.EMAILS',
  mailboxContent: 'LIST.MAILBOXCONTENT.TITLE',
  calculation: 'MORE.CALCULATIONS',
  offer: 'MORE.OFFERS',
  contract: 'MORE.CONTRACT',
  deliveryNote: 'MORE.DELIVERYNOTES',
  invoice: 'MORE.INVOICES',
  demand: 'MORE.DEMANDS',
  order: 'MORE.ORDERS',
  inboundDeliveryNote: 'MORE.INBOUNDDELIVERYNOTES',
  inboundInvoice: 'COMMON.INBOUNDINVOICE_plural',
  productionContract: 'MORE.PRODUCTIONCONTRACT',
  ra: 'MORE.OUTGOINGINVOICE',
  travelExpenses: 'COMMON.TRAVELEXPENSES',
  travelReceipts: 'COMMON.TRAVELRECEIPTS',
  customer: 'MORE.CUSTOMER',
  supplier: 'MORE.SUPPLIER',
  project: 'MORE.PROJECTS',
  article: 'MORE.ARTICLE',
  textBuildingBlock: 'MORE.TEXTMODULE',
  wordLetterTemplate: 'MORE.WORDLETTER_TEMPLATES',
  wordDocumentTemplate: 'MORE.WORDDOCUMENT_TEMPLATES',
  eMailTemplate: 'COMMON.EMAILTEMPLATE_plural',
  eMailSignature: 'COMMON.EMAILSIGNATURE_plural',
}

const linkTo = (entity: RecordKind, name = listNames[entity]) => ({ name, href: `/more/entity/${entity}` })
const listsOf = (group: KindDescription['group']) =>
  recordKindNames.filter((entity) => recordKinds[entity].group === group).map((entity) => linkTo(entity))

/** The structure of the Control Center. Links without an existing page are hidden. The order depends on the names. */
export const NAVIGATION_LINKS: NavigationTab[] = [
  {
    name: 'MORE.MODULES_AND_FUNCTIONS',
    groups: [
      {
        name: 'MORE.CRM',
        subgroups: [
          {
            links: [...listsOf('CRM'), ...pages({ 'MORE.CALENDAR': '/more/calendar' })],
          },
        ],
      },
      { name: 'MORE.CONTROLLING', subgroups: [{ links: pages({ 'MORE.VACATIONS': '/more/vacation' }) }] },
      { name: 'MORE.DMS', subgroups: [{ links: listsOf('DMS') }] },
      { name: 'MORE.ERP', subgroups: [{ links: [...listsOf('ERP'), linkTo('invoice', 'COMMON.RA')] }] },
      {
        name: 'MORE.ACCOUNTING',
        subgroups: [{ links: [...listsOf('accounting'), linkTo('inboundInvoice', 'MORE.INVOICERECIEP')] }],
      },
      { name: 'MORE.BASEDATA', subgroups: [{ links: listsOf('base data') }] },
      {
        name: 'MORE.STATISTICS',
        subgroups: [
          {
            name: 'STATISTIC.common',
            links: pages({
              'STATISTIC.dashboard': '/more/statistic/dashboard',
              'STATISTIC.timecard': '/more/statistic/timecard',
            }),
          },
          {
            name: 'STATISTIC.erp',
            links: pages({
              'STATISTIC.companyreport': '/more/statistic/companyreport',
              'STATISTIC.salesvolumeyear': '/more/statistic/salesvolumeyear',
              'STATISTIC.salesvolumebyitem': '/more/statistic/salesvolumebyitem',
              'STATISTIC.salesvolumebycostcenter': '/more/statistic/salesvolumebycostcenter',
              'STATISTIC.salesvolumebycustomer': '/more/statistic/salesvolumebycustomer',
            }),
          },
        ],
      },
    ],
  },
  {
    name: 'MORE.ADMINISTRATION',
    adminRightsNeeded: true,
    groups: [
      { name: 'MORE.GENERAL', subgroups: [{ links: listsOf('general') }] },
      {
        name: 'SETTINGS.SETTINGS',
        subgroups: [{ links: pages({ 'MORE.CALENDAR': '/more/details/settings/calendar' }) }],
      },
      { name: 'MORE.TEMPLATES', subgroups: [{ links: listsOf('templates') }] },
    ],
  },
]
