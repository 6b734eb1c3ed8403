// @vitest-environment node
import type { ApolloClient } from '@apollo/client'
import { expect, test, vi } from 'vitest'
import { sendChange } from './documentOperations.ts'
import type { Change, DraftRow } from './draftChanges.ts'

const rows: DraftRow[] = [
  { key: 'a', id: 11 },
  { key: 'b', id: 12 },
]

test.each<[string, Change, object]>([
  [
    'emptied fields of the head',
    { kind: 'head', values: { note: '', validUntilDate: '', user: { id: 1 }, costCenterNumber: 7 }, answers: [] },
    { angebot: { notiz: '', gueltigBis: null, costCenterNumber: 7 } },
  ],
  [
    'an article that is stored nowhere',
    { kind: 'add', row: 'new', values: { positionKind: 'STANDARD', articleId: 0, defaultText: 'Pumpe' }, before: 'b' },
    {
      positionsArt: 'STANDARD',
      artikelCode: 0,
      artikelCodes: [0],
      defaultText: 'Pumpe',
      index: 1,
      altId: 'new',
    },
  ],
  ['an edited row', { kind: 'edit', row: 'b', values: { amount: 0.5 } }, { position: { code: 12, anzahl: 0.5 } }],
  ['removed rows', { kind: 'remove', rows: ['a', 'b'] }, { positionCode: 11, positionCodes: [12] }],
])('sends %s', async (_, change, expected) => {
  const mutate = vi.fn(async () => ({ data: undefined }))
  await expect(sendChange({ mutate } as unknown as ApolloClient, 'offer', 'draft')(change, rows)).rejects.toThrow()
  expect(mutate).toHaveBeenCalledWith(expect.objectContaining({ variables: { id: 'draft', ...expected } }))
})
