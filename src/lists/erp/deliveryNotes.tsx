import { defineList } from '../../tables/defineList.ts'
import { convertedElsewhere } from './convertedElsewhere.ts'
import { documentCard, documentRows } from './erpDocuments.ts'
import { useCopyAndConvert } from './useCopyAndConvert.tsx'

export const list = defineList({
  entity: 'deliveryNote',
  useActions: useCopyAndConvert,
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  rowRules: documentRows,
  fields: { positionList: [{ id: null, originalId: null }] },
  objectToDelete: convertedElsewhere('COMMON.DELIVERYNOTE'),
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, sticky: 'left' },
    { id: 'note', title: 'COMMON.NOTE', width: 336, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartnerContactCombined.businessPartner.data.id', accessor: 'businessPartnerContactCombined.businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 252, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'number', title: 'FIELDS.number', width: 72, filter: { type: 'Number', primary: true }, sortable: true, quickSearch: true },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 150, cell: 'Person', filter: { type: 'Picker', primary: true, entity: 'user', field: 'userId' } },
    { id: 'isClosed', title: 'COMMON.CLOSED', width: 112, cell: 'Checkbox', filter: { type: 'Boolean', primary: true }, sortable: true, group: 'COMMON.STATUS' },
    { id: 'frozen', title: 'COMMON.FROZEN', width: 92, cell: 'Checkbox', filter: 'Boolean', sortable: true, group: 'COMMON.STATUS' },
    { id: 'user2.id', accessor: 'user2.displayName', title: 'COMMON.RESPONSIBLE', width: 160, filter: { type: 'Picker', primary: true, entity: 'user', field: 'user2Id' }, hidden: true },
    { id: 'businessPartnerContactCombined.contact.id', accessor: 'businessPartnerContactCombined.contact.displayName', title: 'COMMON.CONTACT', width: 140, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartnerContactCombined.businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 180, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 180, filter: 'Search', hidden: true, group: 'COMMON.PROJECT' },
    { id: 'contractStartDate', title: 'COMMON.PLANNED_DELIVERY_DATE', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.APPOINTMENT_plural' },
    { id: 'contractStartDate2', accessor: 'contractStartDate', title: 'COMMON.PLANNED_DELIVERY_DATE_CW', width: 150, cell: { type: 'Date', format: 'W' }, hidden: true, groupable: false, group: 'COMMON.APPOINTMENT_plural' },
  ],
  card: documentCard({ above: 'date' }),
})
