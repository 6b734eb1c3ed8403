import { defineList } from '../../tables/defineList.ts'
import { FolderFilter } from './FolderFilter.tsx'

export const list = defineList({
  entity: 'wordDocumentTemplate',
  quickFilters: FolderFilter,
  defaultSort: { field: 'body', direction: 'ASCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'templateFilename', title: 'FIELDS.type', width: 50, cell: 'FileIcon' },
    { id: 'title', title: 'COMMON.TITLE', width: 378, names: true, filter: 'Search', sortable: true },
    { id: 'body', title: 'COMMON.SUBJECT', width: 378, filter: 'Search', sortable: true },
    { id: 'groupId', accessor: 'templateGroup.name', title: 'FIELDS.folder', width: 150, filter: { type: 'Picker', entity: 'documentTemplateGroup' }, sortable: true },
  ],
  card: { icon: 'templateFilename', title: 'title', second: ['body'], above: 'groupId' },
})
