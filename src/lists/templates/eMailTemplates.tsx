import { defineList } from '../../tables/defineList.ts'
import { useSortedByName } from './useSortedByName.ts'

export const list = defineList({
  entity: 'eMailTemplate',
  // Translations are subordinate to the main template and not listed.
  prefilter: [{ parentId: { $eq: null } }],
  useRows: useSortedByName,
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.NAME', width: 378, names: true, filter: 'Search', groupable: false },
    { id: 'eMailTemplateKind', title: 'INPUTS.CONTEXT', width: 252, cell: { type: 'Enumeration', of: 'eMailTemplateKind' }, groupable: false },
  ],
  card: { title: 'name', second: ['eMailTemplateKind'] },
})
