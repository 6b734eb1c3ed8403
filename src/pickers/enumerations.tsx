import { Circle, CircleCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import { eMailTemplateKinds } from '../core/settings/catalogue.ts'
import {
  accountingStatuses,
  dueDateClasses,
  type EMailKind,
  eInvoiceFormats,
  emailPriorities,
  invoiceForms,
  invoiceKinds,
  type MailAssignStatus,
  paymentStatuses,
  permitStatuses,
  priorities,
  salesOpportunityStatuses,
  taskStatuses,
  ticketStatuses,
  travelReceiptStates,
} from '../data/enums.ts'
import { findText } from '../i18n/texts.ts'

interface Enumeration {
  /** In the order in which pickers offer them. */
  values: readonly (string | number)[]
  /** The prefix of the text keys, which end with a dot and the value, or a function that returns the key. */
  texts: string | ((value: string | number) => string)
  /** Sorts by text, which differs between languages. */
  isSortedByText?: boolean
  /** The value for "none": pickers offer it, but table cells stay empty. */
  none?: string
  /** A symbol before the text. */
  mark?: (value: string | number) => ReactNode
}

const stateColours: Record<string, string> = { ERLEDIGT: 'var(--success)', OFFEN: 'var(--ink-faint)' }
const stateMark = (state: string | number) => {
  const Mark = state === 'ERLEDIGT' ? CircleCheck : Circle
  return <Mark size={16} aria-hidden color={stateColours[state] ?? 'var(--alert)'} />
}

/** All enumerations that users see, defined once for cells, filters, pickers and forms. */
const table = {
  taskStatus: { values: taskStatuses, texts: 'TASK_STATUS', mark: stateMark },
  ticketStatus: { values: ticketStatuses, texts: 'TICKET_STATUS', mark: stateMark },
  salesOpportunityStatus: { values: salesOpportunityStatuses, texts: 'COMMON.SALESOPPORTUNITIES' },
  planningKind: {
    values: [0, 1],
    texts: (kind) => (kind ? 'COMMON.PLANNING_ANNUAL' : 'COMMON.PLANNING_ONGOING'),
  },
  travelReceiptStatus: {
    values: travelReceiptStates,
    texts: (state) => `COMMON.TRAVELRECEIPTS_STATUS_${String(state).toUpperCase()}`,
  },
  priority: { values: priorities, texts: (priority) => ['COMMON.LOW', 'COMMON.NORMAL', 'COMMON.HIGH'][+priority + 1]! },
  /** Read tasks have values below ten, which cannot be chosen. */
  taskPriority: {
    values: [10, 11, 12],
    texts: (priority) => ['COMMON.LOW', 'COMMON.NORMAL', 'COMMON.HIGH'][+priority % 10]!,
  },
  emailPriority: { values: emailPriorities, texts: 'COMMON' },
  /** The values of the filter. The server stores incoming mails and drafts as two kinds each. */
  eMailKind: {
    values: ['AUSGEHEND', 'EINGEHEND', 'ENTWURF'] satisfies EMailKind[],
    texts: 'FIELDS.values.kind',
  },
  mailAssignStatus: {
    values: ['NOT_YET_ASSIGNED', 'ALREADY_ASSIGNED', 'ITEM_IGNORED'] satisfies MailAssignStatus[],
    texts: 'MAIL_ASSIGN_STATUS',
  },
  eMailTemplateKind: { values: eMailTemplateKinds, texts: 'E_MAIL_TEMPLATE_KIND', isSortedByText: true },
  documentStatus: {
    values: ['OPEN', 'FROZEN', 'FROZEN_AND_LOCKED'],
    texts: (status) => `COMMON.ERP_STATUS_PICKER_${status}`,
  },
  invoiceStatus: {
    values: ['OPEN', 'RA', 'RA_AND_PAID'],
    texts: (status) => `COMMON.INVOICE_STATUS_PICKER_${status}`,
  },
  inboundDeliveryNoteKind: {
    values: ['RUECKNAHME_MIETARTIKEL', 'WARENEINGANG'],
    texts: (kind) => (kind === 'WARENEINGANG' ? 'MORE.INCOMINGGOODS' : 'MORE.WITHDRAWAL_OF_RENTAL_ITEMS'),
  },
  eInvoiceFormat: { values: eInvoiceFormats, texts: 'E_INVOICE_FORMAT' },
  invoiceForm: { values: invoiceForms, texts: 'INVOICE_FORM' },
  invoiceKind: { values: invoiceKinds, texts: 'INVOICE_KINDS', isSortedByText: true },
  paymentStatus: { values: paymentStatuses, texts: 'PAYMENT_STATUSES', isSortedByText: true },
  permitStatus: { values: permitStatuses, texts: 'PERMIT_STATUSES', isSortedByText: true, none: 'EMPTY' },
  accountingStatus: { values: accountingStatuses, texts: 'ACCOUNTING_STATUSES', isSortedByText: true },
  dueDateClassified: { values: dueDateClasses, texts: 'DUE_DATE_CLASSIFIEDS', none: 'NULL' },
} satisfies Record<string, Enumeration>

export type EnumerationName = keyof typeof table
export const enumerations: Record<EnumerationName, Enumeration> = table

export function enumerationText(name: EnumerationName, value: unknown): string {
  if (value === null || value === undefined || value === '') return ''
  const { texts } = enumerations[name]
  return findText(typeof texts === 'string' ? `${texts}.${value}` : texts(value as string)) ?? String(value)
}
