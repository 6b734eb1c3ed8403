/*
 * Describes the table and the card of 'ra' records, latest date first, with the view that
 * withInvoiceTabs builds for the same name. Its columns offer neither filters nor sorting, so the
 * default sort is the one order set here. The card is written out in place, because it shows an
 * amount that has no column: 'betrag' is defined under extra, with an empty title and no width,
 * and the card refers to it by id.
 */
import { t } from '../../i18n/texts.ts'
import { defineList } from '../../tables/defineList.ts'
import { withInvoiceTabs } from './InvoiceTabs.tsx'

export const list = defineList({
  entity: 'ra',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  useView: withInvoiceTabs('ra'),
  // Without payments the comparison is undefined > 0, which is false, so a missing list counts as
  // no payments and gives undefined. One payment is enough for the message. The value comes from
  // the record itself, and the hidden payments column is the one column that names this field, so
  // check that records still carry it before removing that column.
  objectToDelete: ({ payments, rechnungNummer }) =>
    payments?.length > 0 ? t('ALERTS.OUTGOING_INVOICE_PAYMENTS_EXIST', { number: rechnungNummer }) : undefined,
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'COMMON.DATE', width: 84, cell: 'Date', groupable: false },
    { id: 'note', title: 'COMMON.OUTBOUND_INVOICE.SUBJECT', width: 336, names: true, groupable: false },
    { id: 'customer.name', title: 'COMMON.CUSTOMER', width: 252, groupable: false },
    { id: 'rechnungNummer', title: 'COMMON.OUTBOUND_INVOICE.INVOICE_NR', width: 112, cell: 'Number', groupable: false },
    { id: 'bezehaltBetrag', title: 'COMMON.OUTBOUND_INVOICE.PAID', width: 112, cell: 'Currency', groupable: false },
    { id: 'faelligDatum', title: 'COMMON.OUTBOUND_INVOICE.DUE', width: 84, cell: 'Date', groupable: false },
    { id: 'invoice.paid', title: 'COMMON.OUTBOUND_INVOICE.PAYMENT', width: 70, cell: 'Checkbox', groupable: false },
    { id: 'customer.number', title: 'COMMON.OUTBOUND_INVOICE.CUSTOMER_NR', width: 98, cell: 'Number', groupable: false },
    { id: 'payments', accessor: 'payments.id', title: 'COMMON.PAYMENTS', width: 150, cell: 'ArrayCell', hidden: true, groupable: false },
  ],
  card: {
    title: 'note',
    second: ['rechnungNummer', 'customer.name'],
    above: 'betrag',
    below: ['faelligDatum'],
    extra: [{ id: 'betrag', title: '', width: 0, cell: 'Currency' }],
  },
})
