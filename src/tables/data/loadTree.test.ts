// @vitest-environment node
import type { ApolloClient } from '@apollo/client'
import { expect, test } from 'vitest'
import type { TableRecord } from '../grid/types.ts'
import { loadTree } from './loadTree.ts'

test('an answer from before a change is not shown: it is asked for again', async () => {
  const answers: ((city: string) => void)[] = []
  const answerOf = (city: string) => ({
    data: {
      groupBy: {
        totalCount: 1,
        data: [
          {
            data: [
              { alias: 'value', value: city, aggregationType: null },
              { alias: 'value', value: '1', aggregationType: 'COUNT' },
            ],
          },
        ],
      },
    },
  })
  const client = {
    query: () => new Promise((resolve) => answers.push((city) => resolve(answerOf(city)))),
  } as unknown as ApolloClient
  const shown: unknown[] = []
  const tree = loadTree(
    {
      client,
      request: { untyped: true, entity: 'customer', data: { id: null } },
      customFields: [],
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
