import { defineList } from '../../tables/defineList.ts'

export const list = defineList({
  entity: 'textBuildingBlock',
  defaultSort: { field: 'name', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.NAME', width: 378, names: true, filter: 'Search', sortable: true },
  ],
  card: { title: 'name' },
})
