import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { SubjectCell } from './SubjectCell.tsx'
import { useOpenOnDoubleClick } from './useOpenOnDoubleClick.ts'

export const list = defineList({
  entity: 'letter',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  fields: {
    fileInfos: { fileEntityFilename: null, fileServiceProviderInfos: { id: null, fspUrl: null, mimeType: null } },
  },
  useView: useOpenOnDoubleClick,
  // biome-ignore format: one line per column
  columns: [
    { id: 'fileInfos.fileEntityFilename', title: 'FIELDS.type', width: 50, cell: 'FileIcon', sticky: 'left' },
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: 'Date' },
    { id: 'note', title: 'FIELDS.note', width: 378, cell: SubjectCell, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 280, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'creator.id', accessor: 'creator.displayName', title: 'FIELDS.creator', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'creatorUserId' } },
    { id: 'creator.departmentName', title: 'FIELDS.team', width: 112, filter: 'Search' },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 150, filter: { type: 'Picker', entity: 'user', field: 'userId' }, sortable: true, hidden: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 260, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.number', title: 'FIELDS.number', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'project.parentProject.id', accessor: 'project.parentProject.name', title: 'FIELDS.parentProject', width: 120, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'project.parentProject.number', title: 'FIELDS.parentProjectNumber', width: 80, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 240, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.project' },
  ],
  card: ownerCard({ title: 'note', above: 'date', below: ['fileInfos.fileEntityFilename'] }, 'creator'),
})
