import type { TextKey } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'

interface NavigationTab {
  name: TextKey
  /** Others than master users see its links, but cannot follow them. */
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

const lists = (entities: Partial<Record<TextKey, EntityType>>) =>
  pages(Object.fromEntries(Object.entries(entities).map(([name, entity]) => [name, `/more/entity/${entity}`])))

/** Everything that stands in the Control Center. A link is shown as soon as its page is there; names decide the order. */
export const NAVIGATION_LINKS: NavigationTab[] = [
  {
    name: 'MORE.MODULES_AND_FUNCTIONS',
    groups: [
      {
        name: 'MORE.CRM',
        subgroups: [
          {
            links: [
              ...lists({
                'MORE.TASKS': 'task',
                'MORE.CHECKLISTS': 'checkList',
                'MORE.MEMOS': 'callMemo',
                'MORE.NOTES': 'note',
                'MORE.APPOINTMENS': 'appointment',
                'MORE.TICKETS': 'ticket',
                'COMMON.SALESOPPORTUNITIES_plural': 'salesOpportunities',
              }),
              ...pages({ 'MORE.CALENDAR': '/more/calendar' }),
            ],
          },
        ],
      },
      { name: 'MORE.CONTROLLING', subgroups: [{ links: pages({ 'MORE.VACATIONS': '/more/vacation' }) }] },
      {
        name: 'MORE.DMS',
        subgroups: [
          {
            links: lists({
              'MORE.VISITATIONREPORTS': 'visitationReport',
              'MORE.LETTERS': 'letter',
              'MORE.DOCUMENTS': 'document',
              'MORE.EMAILS': 'eMail',
              'LIST.MAILBOXCONTENT.TITLE': 'mailboxContent',
            }),
          },
        ],
      },
      {
        name: 'MORE.ERP',
        subgroups: [
          {
            links: lists({
              'MORE.OFFERS': 'offer',
              'MORE.CONTRACT': 'contract',
              'COMMON.RA': 'invoice',
              'MORE.DEMANDS': 'demand',
              'MORE.ORDERS': 'order',
              'MORE.INBOUNDDELIVERYNOTES': 'inboundDeliveryNote',
              'COMMON.INBOUNDINVOICE_plural': 'inboundInvoice',
              'MORE.CALCULATIONS': 'calculation',
              'MORE.DELIVERYNOTES': 'deliveryNote',
              'MORE.PRODUCTIONCONTRACT': 'productionContract',
              'MORE.INVOICES': 'invoice',
            }),
          },
        ],
      },
      {
        name: 'MORE.ACCOUNTING',
        subgroups: [
          {
            links: lists({
              'MORE.OUTGOINGINVOICE': 'ra',
              'MORE.INVOICERECIEP': 'inboundInvoice',
              'COMMON.TRAVELEXPENSES': 'travelExpenses',
              'COMMON.TRAVELRECEIPTS': 'travelReceipts',
            }),
          },
        ],
      },
      {
        name: 'MORE.BASEDATA',
        subgroups: [
          {
            links: lists({
              'MORE.ARTICLE': 'article',
              'MORE.CUSTOMER': 'customer',
              'MORE.SUPPLIER': 'supplier',
              'MORE.PROJECTS': 'project',
            }),
          },
        ],
      },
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
      { name: 'MORE.GENERAL', subgroups: [{ links: lists({ 'MORE.TEXTMODULE': 'textBuildingBlock' }) }] },
      {
        name: 'SETTINGS.SETTINGS',
        subgroups: [{ links: pages({ 'MORE.CALENDAR': '/more/details/settings/calendar' }) }],
      },
      {
        name: 'MORE.TEMPLATES',
        subgroups: [
          {
            links: lists({
              'MORE.WORDLETTER_TEMPLATES': 'wordLetterTemplate',
              'MORE.WORDDOCUMENT_TEMPLATES': 'wordDocumentTemplate',
              'COMMON.EMAILTEMPLATE_plural': 'eMailTemplate',
              'COMMON.EMAILSIGNATURE_plural': 'eMailSignature',
            }),
          },
        ],
      },
    ],
  },
]
