import { defineList } from '../../tables/defineList.ts'
import { convertedElsewhere } from './convertedElsewhere.ts'
import { documentCard, documentRows } from './erpDocuments.ts'

export const list = defineList({
  entity: 'inboundDeliveryNote',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  rowRules: documentRows,
  fields: { positionList: [{ id: null, originalId: null }] },
  objectToDelete: convertedElsewhere('COMMON.INBOUNDDELIVERYNOTE'),
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, sticky: 'left' },
    { id: 'note', title: 'COMMON.NOTE', width: 336, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartnerContactCombined.businessPartner.data.id', accessor: 'businessPartnerContactCombined.businessPartner.data.name', title: 'COMMON.CREDITOR', width: 252, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'number', title: 'FIELDS.number', width: 72, filter: { type: 'Number', primary: true }, sortable: true, quickSearch: true },
    { id: 'businessPartnerContactCombined.contact.id', accessor: 'businessPartnerContactCombined.contact.displayName', title: 'COMMON.CONTACT', width: 140, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 150, cell: 'Person', filter: { type: 'Picker', primary: true, entity: 'user', field: 'userId' } },
    { id: 'isClosed', title: 'COMMON.CLOSED', width: 112, cell: 'Checkbox', filter: { type: 'Boolean', primary: true }, sortable: true, group: 'COMMON.STATUS' },
    { id: 'frozen', title: 'COMMON.FROZEN', width: 92, cell: 'Checkbox', filter: 'Boolean', sortable: true, group: 'COMMON.STATUS' },
    { id: 'user2.id', accessor: 'user2.displayName', title: 'COMMON.RESPONSIBLE', width: 160, hidden: true, groupable: false },
    { id: 'businessPartnerContactCombined.businessPartner.data.number', title: 'COMMON.CREDITORNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartnerContactCombined.businessPartner.data.country', title: 'COMMON.CREDITOR_COUNTRY_SHORT_NAME', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartnerContactCombined.businessPartner.data.firmSign', title: 'COMMON.FIRM_SIGN', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 180, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.name', title: 'COMMON.PARENTPROJECT', width: 180, filter: 'Search', hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.number', title: 'COMMON.PARENTPROJECTNUMBER', width: 180, filter: 'Search', hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'course', title: 'COMMON.COURSE', width: 180, filter: 'Number', hidden: true, group: 'COMMON.MISC' },
    { id: 'outgoingDeliveryDate', title: 'COMMON.DELIVERY_DATE', width: 180, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.APPOINTMENT_plural' },
    { id: 'outgoingDeliveryDate2', accessor: 'outgoingDeliveryDate', title: 'COMMON.DELIVERY_DATE_CW', width: 180, cell: { type: 'Date', format: 'W' }, hidden: true, groupable: false, group: 'COMMON.APPOINTMENT_plural' },
    { id: 'status1', title: 'COMMON.STATUS1', width: 100, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true, group: 'COMMON.STATUS' },
    { id: 'status2', title: 'COMMON.STATUS2', width: 100, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true, group: 'COMMON.STATUS' },
    { id: 'status3', title: 'COMMON.STATUS3', width: 100, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true, group: 'COMMON.STATUS' },
    { id: 'status4', title: 'COMMON.STATUS4', width: 100, cell: 'Checkbox', filter: 'Boolean', sortable: true, hidden: true, group: 'COMMON.STATUS' },
    { id: 'status5', title: 'COMMON.STATUS5', width: 100, cell: 'Checkbox', sortable: true, filter: 'Boolean', hidden: true, group: 'COMMON.STATUS' },
  ],
  card: documentCard({ user: 'user2', above: 'date' }),
})
