import { TOP_LEVEL_DOCUMENTS_SELECTOR } from '../../data/documentClasses.tsx'
import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { SubjectCell } from './SubjectCell.tsx'
import { useOpenOnDoubleClick } from './useOpenOnDoubleClick.ts'

export const list = defineList({
  entity: 'document',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  prefilter: TOP_LEVEL_DOCUMENTS_SELECTOR,
  fields: {
    fileInfos: { fileEntityFilename: null, fileServiceProviderInfos: { id: null, fspUrl: null, mimeType: null } },
    childDocuments: [{ id: null }],
  },
  useView: useOpenOnDoubleClick,
  // biome-ignore format: one line per column
  columns: [
    { id: 'fileInfos.fileEntityFilename', title: 'FIELDS.type', width: 50, cell: 'FileIcon', sticky: 'left' },
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'note', title: 'FIELDS.note', width: 378, cell: SubjectCell, names: true, filter: 'Search', quickSearch: true },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 280, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 154, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'user.id', accessor: 'user.displayName', title: 'FIELDS.creator', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' } },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 112, filter: 'Search' },
    { id: 'topicMarkList.name', title: 'FIELDS.category', width: 200, cell: 'ArrayCell', hidden: true, groupable: false },
    { id: 'ed30e998-a001-846b-f4a0-c15fe5af7429', accessor: 'businessPartner.data.group.name', title: 'FIELDS.group', width: 120, hidden: true, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.number', title: 'FIELDS.number', width: 80, hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.country', title: 'FIELDS.country', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 240, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.project' },
  ],
  card: ownerCard({ title: 'note', above: 'date', below: ['fileInfos.fileEntityFilename'] }),
})
