import { defineList } from '../../tables/defineList.ts'
import { useSortedByName } from './useSortedByName.ts'

export const list = defineList({
  entity: 'eMailSignature',
  useRows: useSortedByName,
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.NAME', width: 378, names: true, sortable: true },
  ],
  card: { title: 'name' },
})
