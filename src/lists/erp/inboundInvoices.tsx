/*
 * Describes the table and the card of 'reViewModel' records, latest invoice date first. One
 * definition carries the columns, the look of paid rows, the check before deletion and two links
 * to other modules: withInvoiceTabs is called once, when the module loads, and yields the view,
 * while usePaymentsAction is handed over uncalled, as a hook that takes the selection. Both links
 * use the name 'inboundInvoice', not the entity of this list. The payments action passes on the id
 * of the selected row, so a row has to carry the id of the inbound invoice it stands for.
 */
import { t } from '../../i18n/texts.ts'
import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { withInvoiceTabs } from './InvoiceTabs.tsx'
import { usePaymentsAction } from './usePaymentsAction.ts'

/**
 * objectToDelete returns a message when the status contains 'PAYED' anywhere, else undefined.
 * 'PAYED_CREDIT' therefore gives the message with the invoice number, as would a new status with
 * these letters in its name; a null status gives undefined. The row rules name 'PAYED' and
 * 'PAYED_CREDIT' one by one, so a new status needs its own entry there. Filters refer to a column
 * by its id, so a second column on the same value takes another id plus an accessor:
 * discountPerCent2 reads discountPerCent and names it as its filter field. supplier.id shows
 * supplier.name but is filtered by businessPartnerId.
 */
export const list = defineList({
  entity: 'reViewModel',
  defaultSort: { field: 'invoiceDate', direction: 'DESCENDING' },
  rowRules: [
    { when: { paymentStatus: 'PAYED' }, look: 'isStruckThrough' },
    { when: { paymentStatus: 'PAYED_CREDIT' }, look: 'isStruckThrough' },
  ],
  // Invoices with payments cannot be deleted.
  objectToDelete: ({ paymentStatus, invoiceNumber }) =>
    paymentStatus?.includes('PAYED')
      ? t('ALERTS.INCOMING_INVOICE_PAYMENTS_EXIST', { number: invoiceNumber })
      : undefined,
  fields: { invoiceNumber: null },
  sums: true,
  useActions: usePaymentsAction,
  useView: withInvoiceTabs('inboundInvoice'),
  // biome-ignore format: one line per column
  columns: [
    { id: 'invoiceDate', title: 'COMMON.INBOUND_INVOICE.DATE', width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'note', title: 'COMMON.INBOUND_INVOICE.NOTE', width: 336, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'supplier.name', title: 'COMMON.SUPPLIER', width: 252, sortable: true, quickSearch: true },
    { id: 'originalInvoiceNumber', title: 'INPUTS.BILL_NUMBER', width: 120, filter: 'Search', sortable: true, quickSearch: true, groupable: false },
    { id: 'invoiceNumber', title: 'INPUTS.DOCUMENT_NUMBER_INTERNAL', width: 120, filter: 'Search', sortable: true, quickSearch: true, groupable: false },
    { id: 'netValue', title: 'COMMON.INBOUND_INVOICE.NET', width: 112, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, groupable: false },
    { id: 'amountGross', title: 'COMMON.INBOUND_INVOICE.GROSS', width: 112, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, groupable: false },
    { id: 'valueNotPayed', title: 'COMMON.INBOUND_INVOICE.OPEN', width: 112, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, groupable: false },
    { id: 'dueDate', title: 'COMMON.INBOUND_INVOICE.DUE', width: 84, cell: 'Date', filter: 'Date', sortable: true, group: 'INBOUND_INVOICE.PATHS.DUE_DATE' },
    { id: 'paymentStatus', title: 'COMMON.INBOUND_INVOICE.PAYMENT_STATUS', width: 112, cell: { type: 'Enumeration', of: 'paymentStatus' }, filter: 'PaymentStatus', sortable: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.STATUS' },
    { id: 'accountingStatus', title: 'COMMON.INBOUND_INVOICE.ACCOUNTING_STATUS', width: 126, cell: { type: 'Enumeration', of: 'accountingStatus' }, filter: 'AccountingStatus', sortable: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.STATUS' },
    { id: 'supplier.number', title: 'COMMON.INBOUND_INVOICE.SUPPLIER-NO', width: 126, filter: 'Search', sortable: true, quickSearch: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    // Hidden, only for filtering: the page of a supplier links to this list.
    { id: 'supplier.id', accessor: 'supplier.name', title: 'COMMON.SUPPLIER', width: 150, filter: { type: 'Picker', entity: 'supplier', field: 'businessPartnerId' }, hidden: true, fixed: true, groupable: false },
    { id: 'exchangeRate', title: 'COMMON.COURSE', width: 180, filter: 'Number', sortable: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'discountPerCent', title: 'COMMON.INBOUND_INVOICE.DEDUCTION_DISCOUNT', width: 180, cell: { type: 'Currency', hideUnit: true }, noFooterSum: true, filter: 'Number', sortable: true, hidden: true, groupable: false },
    { id: 'discountPerCent2', accessor: 'discountPerCent', title: 'COMMON.INBOUND_INVOICE.DISCOUNT_PER_CENT', width: 180, filter: { type: 'Number', field: 'discountPerCent' }, sortable: true, hidden: true, groupable: false },
    { id: 'dateOfReceipt', title: 'COMMON.INBOUND_INVOICE.DATE_OF_RECEIPT', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true },
    { id: 'permitByUser.displayName', title: 'COMMON.INBOUND_INVOICE.PERMIT_BY', width: 180, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.PERMIT' },
    { id: 'originalCurrencyValue', title: 'COMMON.INBOUND_INVOICE.ORIGINAL_CURRENCY_VALUE', width: 180, cell: { type: 'Currency', hideUnit: true, currencyField: 'currency.name' }, filter: 'Number', sortable: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'reference', title: 'COMMON.INBOUND_INVOICE.REFERENCE', width: 350, filter: 'Search', sortable: true, quickSearch: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'discountDate', title: 'COMMON.INBOUND_INVOICE.DISCOUNT_DATE', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true },
    { id: 'deductionDiscount', title: 'COMMON.INBOUND_INVOICE.DISCOUNT_AMOUNT', width: 150, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, hidden: true, groupable: false },
    { id: 'dueClassified', title: 'COMMON.INBOUND_INVOICE.DUE_CLASSIFIED', width: 150, cell: { type: 'Enumeration', of: 'dueDateClassified' }, filter: 'DueDateClassified', sortable: true, hidden: true, group: 'INBOUND_INVOICE.PATHS.DUE_DATE' },
    { id: 'dueDays', title: 'COMMON.INBOUND_INVOICE.DUE_DAYS', width: 150, filter: 'Number', sortable: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.DUE_DATE' },
    { id: 'permitNote', title: 'COMMON.INBOUND_INVOICE.PERMIT_NOTE', width: 150, filter: 'Search', hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.PERMIT' },
    { id: 'permitStatus', title: 'COMMON.INBOUND_INVOICE.PERMIT_STATUS', width: 150, cell: { type: 'Enumeration', of: 'permitStatus' }, filter: 'PermitStatus', sortable: true, hidden: true, group: 'INBOUND_INVOICE.PATHS.PERMIT' },
    { id: 'invoiceKind', title: 'COMMON.INBOUND_INVOICE.KIND', width: 150, cell: { type: 'Enumeration', of: 'invoiceKind' }, filter: 'InvoiceKind', sortable: true, hidden: true, group: 'INBOUND_INVOICE.PATHS.STATUS' },
    { id: 'bookingDate', title: 'COMMON.INBOUND_INVOICE.BOOKING_DATE', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.INBOUND_INVOICE.COLLECTOR', width: 150, filter: { type: 'Picker', entity: 'user', field: 'userCode' }, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'inAccounting', title: 'COMMON.INBOUND_INVOICE.FINANCIAL_ACCOUNTING_TRANSFER', width: 150, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'valueVat', title: 'COMMON.INBOUND_INVOICE.VAT', width: 150, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'currency.name', title: 'COMMON.INBOUND_INVOICE.ORIGINAL_CURRENCY', width: 150, hidden: true, groupable: false, group: 'INBOUND_INVOICE.PATHS.SONSTIGE' },
    { id: 'paymentKind.note', title: 'COMMON.INBOUND_INVOICE.PAYMENT_METHOD', width: 150, hidden: true, groupable: false },
  ],
  card: ownerCard({
    title: 'note',
    second: ['originalInvoiceNumber', 'supplier.name'],
    above: 'netValue',
    below: ['dueDate'],
  }),
})
