/*
 * Describes the table and the card of 'invoice' records, latest date first. The actions come from
 * useCopyAndConvert, which receives the entity together with the selection, so the entity named
 * here also decides which kinds of document the user can convert an invoice to. Columns and card
 * are tied together by id: documentCard refers to 'value2' and 'date', so renaming one of these
 * columns means changing the card as well. Most columns start hidden and are sorted into titled
 * groups such as 'COMMON.PROJECT'.
 */
import { defineList } from '../../tables/defineList.ts'
import { documentCard } from './erpDocuments.ts'
import { useCopyAndConvert } from './useCopyAndConvert.tsx'

/**
 * A column with an accessor shows something other than its id says. For pickers the id is the path
 * of the key and the accessor the readable name: project.id shows project.name and filters by
 * projectId. Pickers on additionalAddress1 and additionalAddress2 name no field; contactId and
 * businessPartnerId already serve the main partner, so don't copy them over. value and value2 read
 * the same number, one with the unit field currency.name, the other with the rate field course and
 * its unit shown. bookingDate2 repeats bookingDate in the format 'W'. An invoice with both ra and
 * paid set meets both row rules.
 */
export const list = defineList({
  entity: 'invoice',
  useActions: useCopyAndConvert,
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  rowRules: [
    { when: { ra: true }, look: 'isShade1' },
    { when: { paid: true }, look: 'isStruckThrough' },
  ],
  sums: true,
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, sticky: 'left' },
    { id: 'note', title: 'COMMON.NOTE', width: 336, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartnerContactCombined.businessPartner.data.id', accessor: 'businessPartnerContactCombined.businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 252, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'number', title: 'FIELDS.number', width: 72, filter: { type: 'Number', primary: true }, sortable: true, quickSearch: true },
    { id: 'value', title: 'COMMON.NET', width: 105, cell: { type: 'Currency', hideUnit: true, currencyField: 'currency.name' }, filter: 'Number', sortable: true },
    { id: 'value2', accessor: 'value', title: 'COMMON.NET_EURO', width: 116, cell: { type: 'Currency', courseField: 'course', hideUnit: false }, groupable: false },
    { id: 'user2.id', accessor: 'user2.displayName', title: 'COMMON.RESPONSIBLE', width: 150, cell: 'Person', filter: { type: 'Picker', primary: true, entity: 'user', field: 'user2Id' } },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 160, filter: { type: 'Picker', entity: 'user', field: 'userId' }, hidden: true },
    { id: 'businessPartnerContactCombined.contact.id', accessor: 'businessPartnerContactCombined.contact.displayName', title: 'COMMON.CONTACT', width: 140, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartnerContactCombined.businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartnerContactCombined.businessPartner.data.firmSign', title: 'COMMON.FIRM_SIGN', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'additionalAddress1.contact.id', accessor: 'additionalAddress1.contact.displayName', title: 'COMMON.DELIVERY_ADDRESS_CONTACT', width: 180, filter: { type: 'Picker', entity: 'contact' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'additionalAddress1.businessPartner.data.country', title: 'COMMON.DELIVERY_ADDRESS_COUNTRY_SHORT_NAME', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'additionalAddress2.businessPartner.data.id', accessor: 'additionalAddress2.businessPartner.data.name', title: 'COMMON.INVOICE_ADDRESS', width: 180, filter: { type: 'Picker', entity: 'businessPartner' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'additionalAddress2.contact.id', accessor: 'additionalAddress2.contact.displayName', title: 'COMMON.INVOICE_ADDRESS_CONTACT', width: 180, filter: { type: 'Picker', entity: 'contact' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'additionalAddress2.businessPartner.data.country', title: 'COMMON.INVOICE_ADDRESS_COUNTRY_SHORT_NAME', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 180, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.name', title: 'COMMON.PARENTPROJECT', width: 180, filter: 'Search', hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.number', title: 'COMMON.PARENTPROJECTNUMBER', width: 180, filter: 'Search', hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'course', title: 'COMMON.COURSE', width: 180, sortable: true, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'currency.name', title: 'COMMON.CURRENCY', width: 100, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'paymentKind.note', title: 'COMMON.PAYMENT_KIND', width: 180, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'bookingDate', title: 'COMMON.BOOKING_DATE', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.APPOINTMENT_plural' },
    { id: 'bookingDate2', accessor: 'bookingDate', title: 'COMMON.BOOKING_DATE_CW', width: 160, cell: { type: 'Date', format: 'W' }, hidden: true, groupable: false, group: 'COMMON.APPOINTMENT_plural' },
    { id: 'ra', title: 'COMMON.IN_INVOICE_LEDGER', width: 150, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true },
    { id: 'paid', title: 'COMMON.PAID', width: 150, cell: 'Checkbox', hidden: true },
  ],
  card: documentCard({ user: 'user2', above: 'value2', below: ['date'] }),
})
