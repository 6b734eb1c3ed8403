// @vitest-environment node
import type { ApolloClient } from '@apollo/client'
import { expect, test, vi } from 'vitest'
import { recordKeys } from '../../data/containedRecords.ts'
import type { TableRecord } from '../columns.ts'
import { openRows, rowKeeper } from '../grid/rows.ts'
import { type GroupColumn, loadGroupPage } from './groupPages.ts'
import { loadTree } from './loadTree.ts'

/** A server with 150 contacts in each of two companies, and a list grouped by company. */
function openList() {
  // Tests rename a group here in place, and the next request for the groups returns the new name.
  const groups = [
    { id: '1', name: 'Adler' },
    { id: '2', name: 'Busch' },
  ]
  const asked: string[] = []
  const server = { isAway: false }
  const query = async ({ variables, context }: Record<'variables' | 'context', Record<string, unknown>>) => {
    // Groups and their records are requested like rows: without waiting for sums and counts.
    expect(context.batch).toBe(false)
    // Throws before the request is noted in `asked`, so failed requests do not appear there.
    if (server.isAway) throw new TypeError('The server is away.')
    const { filter, queryPage: page } = variables
    // A request for records names their group in its filter, such as `"$eq":"2"`. Without a match,
    // the request is for the groups themselves.
    const group = /"\$eq":"(\d)"/.exec(String(filter))?.[1]
    asked.push(group ? `${group} page ${page}` : 'groups')
    const names = groups.map(({ name }) => name)
    if (group) {
      // Page 1 starts at record 100 and has min(100, 150 - 100) = 50 records.
      const first = Number(page) * 100
      const data = Array.from({ length: Math.min(100, 150 - first) }, (_, index) => ({
        id: `${group}${first + index}`,
      }))
      return { data: { getAnsprechpartner: { total: 150, data } } }
    }
    const data = groups.map(({ id }, index) => ({
      data: [
        { alias: 'value', value: id, aggregationType: null },
        { alias: 'value', value: '150', aggregationType: 'COUNT' },
        { alias: 'label', value: names[index], aggregationType: null },
      ],
    }))
    return { data: { groupBy: { totalCount: groups.length, data } } }
  }
  let rows: TableRecord[] = []
  const tree = loadTree(
    {
      client: { query } as unknown as ApolloClient,
      request: { untyped: true, batch: false, entity: 'contact', data: { id: null } },
      groupBy: [{ id: 'businessPartner.data.id', label: 'businessPartner.data.name' }],
      pageSize: 100,
    },
    (next) => {
      rows = next
    },
  )
  return {
    tree,
    server,
    groups,
    /** Reports the visible rows, as the grid does after each render. */
    look: (first: number, last: number) =>
      tree.visible(first, last, openRows(rowKeeper()(rows), { '/1': true, '/2': true })),
    names: () => rows.map(({ meta }) => meta.groupByLabel),
    /** The requests since the last call. */
    asked: () => asked.splice(0),
  }
}

test('after a change only the visible rows are loaded again, the others when they come into view', async () => {
  const { tree, look, asked, groups, names } = openList()
  await tree.start()
  await look(0, 10)
  // After its first page, Adler has 100 rows and two placeholders, followed by Busch. The
  // placeholders come into view here, which requests page 1.
  await look(90, 110)
  await look(150, 160)
  expect(asked()).toEqual(['groups', '1 page 0', '2 page 0', '1 page 1'])

  groups[0]!.name = 'Adler & Söhne'
  // Adler's own row is at index 0 and its records are at 1 to 150. The margin around rows 110 to
  // 120 reaches back into page 0, but neither to Adler's own row nor to Busch. The refetch
  // therefore requests two pages of records, and the old names stay.
  await look(110, 120)
  await tree.refetch()
  expect(asked()).toEqual(['1 page 0', '1 page 1'])
  expect(names()).toEqual(['Adler', 'Busch'])
  // `refetch` has cleared all marks of freshness, so the groups are requested as soon as Adler's
  // row is in sight. Page 0 of Adler was renewed above and is not requested again.
  await look(0, 10)
  expect(asked()).toEqual(['groups'])
  expect(names()).toEqual(['Adler & Söhne', 'Busch'])
  // The group has kept its rows.
  await look(90, 110)
  expect(asked()).toEqual([])
})

test('a failed page is requested again without scrolling', async () => {
  vi.useFakeTimers()
  const { tree, server, look, asked } = openList()
  await tree.start()
  server.isAway = true
  await expect(look(0, 10)).rejects.toThrow('away')
  asked()
  // Retries that fall into this time fail as well, and each failure schedules the next one, so a
  // retry is still pending when the server is back.
  await vi.advanceTimersByTimeAsync(15_000)
  server.isAway = false
  await vi.advanceTimersByTimeAsync(10_000)
  expect(asked()).toEqual(['1 page 0', '2 page 0'])
  vi.useRealTimers()
})

test('a changed linked record reloads only the pages that show it', async () => {
  const { tree, look, asked } = openList()
  await tree.start()
  await look(0, 10)
  asked()
  await tree.renew(new Set(recordKeys('customer', 7)))
  expect(asked()).toEqual([])
  // The group row of Busch refers to customer 2. Its records are checked separately and stay up to
  // date, so only the top page is requested.
  await tree.renew(new Set(recordKeys('customer', 2)))
  expect(asked()).toEqual(['groups'])
})

test('a page requested before a change is requested again', async () => {
  const { tree, look, groups, names, asked } = openList()
  // Not awaited, so that the rename and the refetch happen while the first page is under way.
  // `refetch` waits for that load, but no row is in sight yet, so it requests nothing itself.
  const started = tree.start()
  groups[0]!.name = 'Adler & Söhne'
  const renewed = tree.refetch()
  await Promise.all([started, renewed])
  expect(names()).toEqual(['Adler', 'Busch'])
  await look(0, 10)
  expect(asked().filter((page) => page === 'groups')).toHaveLength(2)
  expect(names()).toEqual(['Adler & Söhne', 'Busch'])
})

test.each<[string, GroupColumn['kind'], string | null, string | null]>([
  ['an amount with its unit', 'amount', '1.234,50 €', '1234.5'],
  ['a no', 'yesNo', '0', 'false'],
  ['neither yes nor no', 'yesNo', null, null],
])('a group keeps the value that filters its records: %s', async (_, kind, value, found) => {
  // Value and count share an alias, and `aggregationType` tells them apart.
  const data = [
    { alias: 'value', value, aggregationType: null },
    { alias: 'value', value: '1', aggregationType: 'COUNT' },
  ]
  const client = { query: async () => ({ data: { groupBy: { totalCount: 1, data: [{ data }] } } }) }
  const page = await loadGroupPage(
    {
      client: client as unknown as ApolloClient,
      request: { untyped: true, entity: 'invoice', data: { id: null } },
      groupBy: [{ id: 'value', kind }],
      pageSize: 100,
    },
    [],
    0,
  )
  expect(page.items[0]!.meta).toMatchObject({ groupByVal: found })
})
