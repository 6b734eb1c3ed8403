import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'

export const list = defineList({
  entity: 'callMemo',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'FIELDS.date', width: 118, cell: { type: 'Date', format: 'dd.MM.yyyy HH:mm' }, filter: 'Date', sortable: true },
    { id: 'title', title: 'FIELDS.subject', width: 399, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 315, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 147, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' }, sortable: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 154, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'note', title: 'FIELDS.note', width: 252, cell: { type: 'Text', removeHtmlTags: true }, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 180, filter: 'Search', sortable: true, hidden: true },
    { id: 'topicMarkList.name', title: 'FIELDS.category', width: 200, cell: 'ArrayCell', hidden: true, groupable: false },
    { id: 'businessPartner.data.number', title: 'FIELDS.businessPartnerNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'contact.phoneNumber', title: 'FIELDS.phone', width: 180, hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 240, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.project' },
    { id: 'projectProcess.process', title: 'FIELDS.projectProcess', width: 80, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'date2', accessor: 'date', title: 'FIELDS.year', width: 90, cell: { type: 'Date', format: 'yyyy' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'date3', accessor: 'date', title: 'FIELDS.month', width: 90, cell: { type: 'Date', format: 'MMMM' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
  ],
  card: ownerCard({ title: 'title', above: 'date', content: 'note' }),
})
