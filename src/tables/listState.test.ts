import { describe, expect, test, vi } from 'vitest'
import type { Column } from './columns.ts'
import { describeList, isInForce, needsCustomFields, readSavedFilter } from './filters/savedFilter.ts'
import { createTable } from './grid/table.ts'
import type { ColumnFilterEntry } from './grid/types.ts'
import { listFilter } from './listFilter.ts'
import { decodeOrRefuse, encodeListSettings, readListSettings } from './listSettings.ts'

const columns: Column[] = [
  { id: 'name', filter: 'Search', sortable: true, quickSearch: true },
  {
    id: 'internalProjectManager.id',
    accessor: 'internalProjectManager.name',
    filter: { type: 'Picker', entity: 'user', field: 'internalProjectManagerId' },
  },
  { id: 'budget', filter: 'Number', quickSearch: true },
  { id: 'extinct', filter: { type: 'ClosedStatus', closedTextKey: '' } },
  { id: 'nonsense', filter: 'Search' },
]
const search = (id: string, value: string) => ({ id, value: { value, filterType: 'search' as const } })
const picked = { id: 'internalProjectManager.id', value: { value: [{ id: 7 }], filterType: 'picker' as const } }

describe('server filter', () => {
  const prefilter = [{ parentProjectId: { $eq: 0 } }]
  const ask = (filters: Parameters<typeof listFilter>[2], text?: string) =>
    listFilter({ entity: 'project', prefilter }, columns, filters, text, [{ customerId: { $eq: 12 } }])

  test("contains the user's filters and the conditions that always apply", () => {
    expect(ask([search('name', 'Halle'), picked]).filter).toEqual([
      { name: { $eq: '%Halle%' } },
      { internalProjectManagerId: { $in: [7] } },
      ...prefilter,
      { customerId: { $eq: 12 } },
    ])
  })
  test.each([
    [' 12 Hallen ', [{ name: { $eq: '%12 Hallen%' } }, { budget: { $eq: '%12%' } }]],
    ['Halle', [{ name: { $eq: '%Halle%' } }]],
  ])('quick search for %j', (text, conditions) => {
    expect(ask([], text).filter?.at(-1)).toEqual({ $or: conditions })
  })
  test('is refused if a condition cannot be sent', () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {})
    expect(ask([search('name', 'Halle'), search('nonsense', 'x')])).toEqual({ refused: 'nonsense' })
    expect(error).toHaveBeenCalledOnce()
  })
})

describe('settings in an address', () => {
  const read = (settings: Parameters<typeof readListSettings>[0]) =>
    readListSettings(settings, columns, {
      defaultSort: { field: 'name', direction: 'DESCENDING' },
      hidesClosed: true,
    })
  const closed = { id: 'extinct', value: { value: true, filterType: 'closedStatus' } }

  test('are empty: closed records are hidden and the default order applies', () => {
    expect(read({})).toEqual({ filters: [closed], sortBy: [{ id: 'name', desc: true }] })
  })
  test('skip a sort order by a column that no longer exists, but refuse a condition on it', () => {
    expect(read({ sort: [{ id: 'gone', desc: true }] })).toEqual(read({}))
    vi.spyOn(console, 'error').mockReturnValue()
    const { filters } = read({ filter: [{ id: 'gone', value: 'x' }] })
    expect(listFilter({ entity: 'project' }, columns, filters)).toEqual({ refused: 'gone' })
  })
  test('of a truncated link are refused', () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const link = encodeListSettings({ filter: [{ id: 'name', value: 'Halle' }] })
    const ask = (text: string) => listFilter({ entity: 'project' }, columns, read(decodeOrRefuse(text)).filters)
    expect(ask(link).filter).toContainEqual({ name: { $eq: '%Halle%' } })
    expect(ask(link.slice(0, -9))).toEqual({ refused: 'unreadable' })
  })
  test('can show closed records', () => {
    const { filters } = read({ filter: [{ id: 'extinct', value: false }] })
    expect(filters.map(({ value }) => value.value)).toEqual([false])
  })
})

test('removing all filters restores the standing ones', () => {
  const standing = [search('internalProjectManager.id', 'y')]
  const table = createTable({ columns, standingFilters: () => standing }, { filters: [search('name', 'x')] })
  table.setAllFilters([])
  expect(table.state.filters).toEqual([search('internalProjectManager.id', 'y')])
})

test('a saved filter is marked while the list shows its rows', () => {
  // The default sort order may use a column that the user cannot sort by.
  const sortBy = [{ id: 'budget', desc: true }]
  const table = createTable(
    {
      columns,
      defaultSort: { field: 'budget', direction: 'DESCENDING' },
      toFilter: (filters) => listFilter({ entity: 'project' }, columns, filters),
    },
    { filters: [search('name', 'Halle'), picked], groupBy: ['name'], sortBy },
  )
  const saved = readSavedFilter(describeList(table.state, ['name']), table)
  expect(saved.visibleColumns).toEqual(['name'])
  expect(isInForce(saved, table)).toBe(true)
  table.setAllFilters([picked, search('name', 'Halle')])
  expect(isInForce(saved, table)).toBe(true)
  table.columnsById.name!.setFilter(null)
  expect(isInForce(saved, table)).toBe(false)
})

test('a saved filter knows whether it needs custom fields', () => {
  const above = { id: 'Feld5', value: { value: { from: 1000, to: null }, filterType: 'number' as const } }
  const save = (filters: ColumnFilterEntry[]) => describeList({ filters, sortBy: [], groupBy: [] }, ['Feld7'])
  expect(needsCustomFields(save([above]))).toBe(true)
  expect(needsCustomFields(save([search('name', 'Halle')])), 'columns do not change the filtered records').toBe(false)
  expect(needsCustomFields('no JSON')).toBe(false)
})

test('a saved filter skips groupings that the server does not support', () => {
  const text = describeList({ filters: [], sortBy: [], groupBy: ['month', 'name', 'gone'] }, [])
  const listColumns = [...columns, { id: 'month', accessor: 'date', groupable: false }]
  expect(readSavedFilter(text, { listColumns }).groupBy).toEqual(['name'])
})

test('a saved filter without a setting for closed records shows them', () => {
  const closed = { id: 'extinct', value: { value: false, filterType: 'closedStatus' } }
  const nothing = { filters: [closed], sortBy: [], groupBy: [], visibleColumns: undefined }
  expect(readSavedFilter('{}', { listColumns: columns })).toEqual(nothing)
})

test.each(['broken', '{"filter":"broken"}'])('the unreadable saved filter %j is refused', (text) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { filters } = readSavedFilter(text, { listColumns: columns })
  expect(listFilter({ entity: 'project' }, columns, filters)).toEqual({ refused: 'unreadable' })
})
