import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'

export const list = defineList({
  entity: 'travelExpenses',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'date', title: 'COMMON.DATE', width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'note', title: 'COMMON.NOTE', width: 336, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 252, filter: { type: 'Picker', entity: 'businessPartner' }, sortable: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 150, filter: { type: 'Picker', entity: 'contact' }, sortable: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 252, filter: { type: 'Picker', entity: 'project' }, sortable: true },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.USER', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user' }, sortable: true },
    { id: 'payoutAmount', title: 'COMMON.GROSS', width: 112, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true },
  ],
  card: ownerCard({ title: 'note', above: 'payoutAmount', below: ['date'] }),
})
