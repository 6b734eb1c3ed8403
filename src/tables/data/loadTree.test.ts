// @vitest-environment node
import type { ApolloClient } from '@apollo/client'
import { expect, test } from 'vitest'
import type { TableRecord } from '../grid/types.ts'
import { loadGroupPage } from './groupPages.ts'
import { loadTree } from './loadTree.ts'

const answerOf = (value: string) => ({
  data: {
    groupBy: {
      totalCount: 1,
      data: [
        {
          data: [
            { alias: 'value', value, aggregationType: null },
            { alias: 'value', value: '1', aggregationType: 'COUNT' },
          ],
        },
      ],
    },
  },
})

test('an answer from before a change is not shown: it is asked for again', async () => {
  const answers: ((city: string) => void)[] = []
  const client = {
    query: () => new Promise((resolve) => answers.push((city) => resolve(answerOf(city)))),
  } as unknown as ApolloClient
  const shown: unknown[] = []
  const tree = loadTree(
    {
      client,
      request: { untyped: true, entity: 'customer', data: { id: null } },
      groupBy: [{ id: 'city' }],
      pageSize: 100,
    },
    (rows: TableRecord[]) => shown.push(rows.map(({ meta }) => meta.groupByVal)),
  )
  const started = tree.start()
  await tree.refetch({})
  answers[0]!('Köln')
  await expect.poll(() => answers.length).toBe(2)
  answers[1]!('Ulm')
  await started
  expect(shown).toEqual([['Ulm']])
})

test('amounts that the server writes with their unit are called by the figure that finds them again', async () => {
  const client = { query: async () => answerOf('1.234,50 €') } as unknown as ApolloClient
  const request = { untyped: true, entity: 'invoice', data: { id: null } } as const
  const groupBy = [{ id: 'value', kind: 'amount' as const }]
  const page = await loadGroupPage({ client, request, groupBy, pageSize: 100 }, [], 0)
  expect(page.items[0]!.meta).toMatchObject({ groupByVal: '1234.5', groupByLabel: '1234.5' })
})
