import { defineList } from '../../tables/defineList.ts'
import { useSortedByName } from './useSortedByName.ts'

export const list = defineList({
  entity: 'eMailTemplate',
  // The other languages of a template hang below it.
  prefilter: [{ parentId: { $eq: null } }],
  useRows: useSortedByName,
  // biome-ignore format: a line a column
  columns: [
    { id: 'name', title: 'COMMON.NAME', width: 400, filter: 'Search', groupable: false },
    { id: 'eMailTemplateKind', title: 'INPUTS.CONTEXT', width: 250, cell: { type: 'Enumeration', of: 'eMailTemplateKind' }, groupable: false },
  ],
})
