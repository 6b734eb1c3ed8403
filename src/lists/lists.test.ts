import { expect, test } from 'vitest'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { requestFields } from '../tables/compileSchema.ts'
import type { ListDefinition } from '../tables/defineList.ts'
import { chosenBesideTheList, hasFilterEditor } from '../tables/filters/FilterEditor.tsx'
import { FilterType } from '../tables/filters/filterTypes.ts'
import { getColumnId } from '../tables/schema.ts'

const modules = import.meta.glob<{ list?: ListDefinition }>('./**/*.tsx', { eager: true })
const lists = Object.entries(modules).flatMap(([file, { list }]) => (list ? [{ file, list }] : []))

test.each(lists)('$file asks only for what there is', ({ list }) => {
  const { entity, columns, defaultSort, card } = list
  expect(() => requestFields(list, columns)).not.toThrow()
  if (defaultSort) translateFieldPath(defaultSort.field, entity)
  for (const column of columns) {
    const id = getColumnId(column)
    if (column.groupable) translateFieldPath(id, entity)
    if (column.sortable) translateFieldPath(column.accessor as string, entity)
    if (!column.filterable) continue
    translateFieldPath(column.filterField || id, entity)
    const { type, params } = column.filterable
    const isEditable = hasFilterEditor({
      filterType: FilterType[type as keyof typeof FilterType],
      filterParams: params,
    })
    if (!chosenBesideTheList.includes(params?.entity ?? ''))
      expect({ id, isEditable }).toEqual({ id, isEditable: true })
  }
  const known = [...columns, ...(card?.virtualColumns ?? [])].map(getColumnId)
  const onCards = [card?.icon, card?.title, card?.content, ...(card?.secondaryIcons ?? [])].filter(Boolean)
  expect(known).toEqual(expect.arrayContaining([...onCards, ...(card?.info ?? []).flatMap((line) => line.columns)]))
  expect(new Set(known).size).toBe(known.length)
})
