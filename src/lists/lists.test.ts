import { expect, test } from 'vitest'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { type KindDescription, type RecordKind, recordKindNames, recordKinds } from '../model/kinds.ts'
import { arrange } from '../tables/arrangement.ts'
import { filterOf, filterPathOf, standardCellOf } from '../tables/columns.ts'
import { hasFilterEditor, isFilterable } from '../tables/filters/FilterEditor.tsx'
import { createTable } from '../tables/grid/table.ts'
import { placesOf, requestFields, withCommonColumns } from '../tables/listColumns.ts'
import { buildListPrefilter } from '../tables/listSettings.ts'
import { definedLists } from './definedLists.ts'

const lists = await definedLists()

/** These filters need no editor, because the user chooses their records beside the list. */
const chosenBesideTheList = ['categoryAssignment', 'documentTemplateGroup', 'letterTemplateGroup']

test.each(lists)('$file uses only existing fields, filter editors and columns', ({ list }) => {
  const { entity, columns, defaultSort, card } = list
  expect(() => requestFields(list, columns)).not.toThrow()
  if (defaultSort) translateFieldPath(defaultSort.field, entity)
  for (const column of columns) {
    const { id, accessor = id, filter, groupable, sortable } = column
    if (groupable !== false) translateFieldPath(id, entity)
    if (sortable) translateFieldPath(accessor as string, entity)
    if (filter) translateFieldPath(filterPathOf(column), entity)
    if (filter && standardCellOf(column) === 'Currency') expect(filterOf(column), `${id} is an amount`).toBe('Number')
  }
  const table = createTable({ columns })
  const withoutEditor = table.columns.filter(
    (column) =>
      column.filterType && !hasFilterEditor(column) && !chosenBesideTheList.includes(column.filterParams?.entity ?? ''),
  )
  expect(withoutEditor.map(({ id }) => id)).toEqual([])

  const known = [...columns, ...(card?.extra ?? [])].map(({ id }) => id)
  expect(known).toEqual(expect.arrayContaining(card ? placesOf(card) : []))
  expect(new Set(known).size).toBe(known.length)
})

test.each(lists)('one column of $file names the record and is the first or second text', ({ list }) => {
  const naming = list.columns.filter(({ names }) => names)
  expect(naming).toHaveLength(1)
  const texts = arrange(list.columns, null).filter(({ hidden, width = 0 }) => !hidden && width > WIDTH_OF_ICONS)
  expect(texts.slice(0, 2)).toContain(naming[0])
})
const WIDTH_OF_ICONS = 50

test('a list without filters has none to offer, except the conditions of a widget', () => {
  const table = createTable({ columns: withCommonColumns([{ id: 'name' }], []) })
  expect(table.columns.some(isFilterable)).toBe(false)
  table.setAllFilters([{ id: 'widget', value: { value: { name: '', conditions: [] }, filterType: 'conditions' } }])
  expect(table.columns.some(isFilterable)).toBe(true)
})

test.each(recordKindNames)('a link to the list of %s can filter by period and user', (kind) => {
  const { date, user, listedAs }: KindDescription = recordKinds[kind]
  const found = lists.find(({ list }) => list.entity === (listedAs?.entity ?? kind))
  const settings = buildListPrefilter(kind, { date: { value: {} }, user: { value: [] } })
  const named = settings?.filter?.map(({ id }) => id) ?? []
  expect(named).toHaveLength(Number(!!date) + Number(!!user))
  const filters = found?.list.columns.flatMap(({ id, filter }) => (filter ? id : [])) ?? []
  if (found) expect(filters).toEqual(expect.arrayContaining(named))
})

test.each(recordKindNames)('a link to the list of %s can filter by company, project and contact', (kind) => {
  const { listedAs }: KindDescription = recordKinds[kind]
  const found = lists.find(({ list }) => list.entity === (listedAs?.entity ?? kind))
  if (!found) return
  const filters = found.list.columns.flatMap(({ id, filter }) => (filter ? id : []))
  const owners = [{ customer: {}, contact: {} }, { supplier: {}, contact: {} }, { project: {} }]
  const unfiltered: string[] = unsupported[kind] ?? []
  const named = owners.flatMap((owner) => buildListPrefilter(kind, owner)?.filter ?? []).map(({ id }) => id)
  expect([...new Set(named)].filter((id) => !filters.includes(id))).toEqual(unfiltered)
})
/** Their records do not have this field, or no page links to them with it. The lists refuse the filter. */
const unsupported: Partial<Record<RecordKind, string[]>> = {
  inboundInvoice: ['project.id'],
  ra: ['customer.id'],
}
