import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'

export const list = defineList({
  entity: 'checkList',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true },
    { id: 'title', title: 'FIELDS.title', width: 399, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 315, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, sortable: true },
    { id: 'user.id', accessor: 'user.displayName', title: 'FIELDS.user', width: 147, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' }, sortable: true },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 98, filter: 'Search', sortable: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 154, filter: { type: 'Picker', entity: 'contact', field: 'contactId' } },
    { id: 'businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, sortable: true, hidden: true },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true },
  ],
  card: ownerCard({ title: 'title', above: 'date' }),
})
