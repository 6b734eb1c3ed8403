import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { TaskPriorityCell } from './PriorityCell.tsx'
import { TaskStateCell } from './StateCell.tsx'

export const list = defineList({
  entity: 'task',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  readMark: { field: 'isRead', owner: 'user.id' },
  rowRules: [{ when: { status: 'ERLEDIGT' }, look: 'isStruckThrough' }],
  fields: { user: { id: null }, isRead: null },
  // biome-ignore format: one line per column
  columns: [
    { id: 'priority', title: 'FIELDS.priority', width: 40, cell: TaskPriorityCell, sticky: 'left' },
    { id: 'title', title: 'FIELDS.subject', width: 378, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'status', title: 'FIELDS.status', width: 130, cell: TaskStateCell, filter: 'TaskStatus', groupable: false },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 252, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'endDate', title: ['FIELDS.end', { context: 'task' }], width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'date', title: ['FIELDS.start', { context: 'task' }], width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'user.id', accessor: 'user.displayName', title: ['FIELDS.user', { context: 'task' }], width: 150, cell: 'Person', filter: { type: 'Picker', primary: true, entity: 'user', field: 'userId' }, sortable: true },
    { id: 'creator.id', accessor: 'creator.displayName', title: ['FIELDS.creator', { context: 'task' }], width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'creatorUserId' }, sortable: true },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 150, filter: 'Search', sortable: true, hidden: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 150, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.number', title: 'FIELDS.businessPartnerNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'note', title: 'FIELDS.note', width: 420, cell: { type: 'Text', removeHtmlTags: true }, filter: 'Search', quickSearch: true, hidden: true, groupable: false },
    { id: 'businessPartner.data.groupId', accessor: 'businessPartner.data.group.name', title: 'FIELDS.group', width: 120, hidden: true, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.country', title: 'FIELDS.country', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.postalCode', title: 'FIELDS.postalCode', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'user.phoneNumber', title: 'FIELDS.phone', width: 180, hidden: true, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 240, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.project' },
    { id: 'reminderDate', title: 'FIELDS.reminder', width: 240, cell: 'Date', filter: 'Date', hidden: true, group: 'FILTER.groups.time' },
    { id: 'timeRequired', title: ['FIELDS.requiredTime', { context: 'h' }], width: 90, cell: { type: 'RequiredTime', convertTo: 'hours' }, filter: 'RequiredTime', hidden: true, group: 'FILTER.groups.time' },
    { id: 'timeRequired2', accessor: 'timeRequired', title: ['FIELDS.requiredTime', { context: 'd' }], width: 90, cell: { type: 'RequiredTime', convertTo: 'days' }, filter: { type: 'RequiredTime', field: 'timeRequired' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
  ],
  card: ownerCard({
    title: 'title',
    above: 'endDate',
    below: ['state'],
    // biome-ignore format: one line per column
    extra: [{ id: 'state', accessor: 'status', title: '', width: 0, cell: { type: 'Enumeration', of: 'taskStatus', plain: true } }],
  }),
})
