import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { TicketPriorityCell } from './PriorityCell.tsx'
import { TicketStateCell } from './StateCell.tsx'
import { TicketKindFilter } from './TicketKindFilter.tsx'
import { useTicketEmail } from './useTicketEmail.ts'

export const list = defineList({
  entity: 'ticket',
  quickFilters: TicketKindFilter,
  useActions: useTicketEmail,
  fields: { businessPartnerType: null, project: { id: null, name: null, number: null } },
  defaultSort: { field: 'creationDate', direction: 'DESCENDING' },
  rowRules: [{ when: { status1: 'ERLEDIGT' }, look: 'isStruckThrough' }],
  // biome-ignore format: one line per column
  columns: [
    { id: 'priority', title: 'FIELDS.priority', width: 40, cell: TicketPriorityCell, filter: 'TicketPriority', sortable: true, sticky: 'left' },
    { id: 'title', title: 'COMMON.TITLE', width: 350, names: true, cell: 'Text', filter: 'Search', sortable: true, quickSearch: true },
    { id: 'status1', title: 'COMMON.STATUS1', width: 130, cell: TicketStateCell, filter: { type: 'TicketStatus', primary: true }, sortable: true, group: 'COMMON.ORGA' },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 252, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, sortable: true, groupable: false, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'followUpDate', title: 'COMMON.FOLLOWUP_DATE', width: 130, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true },
    { id: 'editor1.id', accessor: 'editor1.displayName', title: 'COMMON.EDITOR1', width: 150, cell: 'Person', filter: { type: 'Picker', primary: true, entity: 'user', field: 'editor1Id' }, sortable: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'COMMON.CONTACT', width: 140, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, sortable: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'number', title: 'COMMON.NUMBER', width: 72, cell: 'Text', filter: 'Search', sortable: true, quickSearch: true, groupable: false },
    { id: 'creationDate', title: 'FILE_CONTACTS.FIRSTCONTACT', width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'status2', title: 'COMMON.STATUS2', width: 150, cell: TicketStateCell, filter: 'TicketStatus', sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'editor2.id', accessor: 'editor2.displayName', title: 'COMMON.EDITOR2', width: 150, filter: { type: 'Picker', entity: 'user', field: 'editor2Id' }, sortable: true, hidden: true },
    { id: 'problemDescription', title: 'FIELDS.problemDescription', width: 350, cell: { type: 'Text', removeHtmlTags: true }, filter: 'Search', sortable: true, hidden: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, sortable: true, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.name', title: 'COMMON.PARENTPROJECT', width: 150, hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'project.parentProject.number', title: 'COMMON.PARENTPROJECTNUMBER', width: 150, hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 150, cell: 'Text', filter: { type: 'Search', entity: 'businessPartner' }, sortable: true, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'ticketKind.id', accessor: 'ticketKind.name', title: 'COMMON.KIND', width: 150, filter: { type: 'Picker', entity: 'ticketKind', field: 'ticketKindId' }, hidden: true },
    { id: 'ticketCategory1.id', accessor: 'ticketCategory1.name', title: 'COMMON.CATEGORY1', width: 150, filter: { type: 'Picker', entity: 'ticketCategory1', field: 'category1Id' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'ticketCategory2.lookUpId', accessor: 'ticketCategory2.name', title: 'COMMON.CATEGORY2', width: 150, filter: { type: 'Picker', entity: 'lookUp', lookupType: 'TICKET_KATEGORIE_2', field: 'category2Id' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'timeUsage', title: 'FIELDS.timeUsage', width: 110, cell: { type: 'Currency', hideUnit: true }, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'timeRequired', title: 'FIELDS.timeRequired', width: 100, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, hidden: true, group: 'COMMON.MISC' },
    { id: 'completionDate', title: 'COMMON.COMPLETION_DATE', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'sprint.id', accessor: 'sprint.name', title: 'FIELDS.SPRINT', width: 150, sortable: true, hidden: true, group: 'COMMON.MISC' },
  ],
  card: ownerCard(
    {
      title: 'title',
      above: 'followUpDate',
      below: ['state'],
      // biome-ignore format: one line per column
      extra: [{ id: 'state', accessor: 'status1', title: '', width: 0, cell: { type: 'Enumeration', of: 'ticketStatus', plain: true } }],
    },
    'editor1',
  ),
})
