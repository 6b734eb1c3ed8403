/*
 * Describes the table and the card of 'productionContract' records. The default sort uses
 * creationDate, which is not among the columns, so the first order the user sees can't be read off
 * a visible date. The card takes its fields by column id and passes 'editor' separately as the
 * second argument of ownerCard, matching the path that the editor column starts with.
 */
import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'

/**
 * Partner and contact each appear twice. The visible partner column searches in the name as text,
 * while the hidden one filters by the key: businessPartner.data.id is its id, the name its
 * accessor, and businessPartnerId the field of its picker. The same split holds for
 * contact.displayName and contact.id. The hidden twins are marked fixed and must keep their ids,
 * since links from other pages rely on them. productionDate and finishedDate are both sticky on
 * the left, but finishedDate starts hidden, so one sticky column shows at first.
 */
export const list = defineList({
  entity: 'productionContract',
  defaultSort: { field: 'creationDate', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'productionDate', title: 'FIELDS.productionDate', width: 130, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, group: 'COMMON.APPOINTMENTS', sticky: 'left' },
    { id: 'note', title: 'COMMON.NOTE', width: 336, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 252, filter: 'Search', sortable: true },
    { id: 'number', title: 'FIELDS.number', width: 84, filter: { type: 'Number', primary: true }, sortable: true, quickSearch: true },
    { id: 'targetAmount', title: 'COMMON.TARGET_AMOUNT', width: 98, filter: 'Number', sortable: true },
    { id: 'editor.id', accessor: 'editor.displayName', title: 'COMMON.EDITOR', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user' }, sortable: true },
    { id: 'finishedDate', title: 'COMMON.FINISHED_DATE', width: 100, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, hidden: true, sticky: 'left', group: 'COMMON.APPOINTMENTS' },
    { id: 'actualAmount', title: 'COMMON.ACTUAL_AMOUNT', width: 100, filter: 'Number', sortable: true, hidden: true },
    { id: 'businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true },
    { id: 'contact.displayName', title: 'COMMON.CONTACT', width: 150, hidden: true, groupable: false },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, groupable: false },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 150, hidden: true, groupable: false },
    { id: 'project.parentProject.name', title: 'COMMON.PARENTPROJECT', width: 150, hidden: true, groupable: false },
    { id: 'project.parentProject.number', title: 'COMMON.PARENTPROJECTNUMBER', width: 150, hidden: true, groupable: false },
    // Hidden, only for filtering: the page of a company links to this list.
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 150, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, hidden: true, fixed: true, groupable: false },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'COMMON.CONTACT', width: 150, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, fixed: true, groupable: false },
  ],
  card: ownerCard(
    {
      title: 'note',
      second: ['number', 'businessPartner.data.name'],
      above: 'targetAmount',
      below: ['productionDate'],
    },
    'editor',
  ),
})
