import { expect, test } from 'vitest'
import { inOrder } from './serverReports.ts'

const reports = [
  { id: 1, bzObjType: 'ANGEBOT_AUFTRAG', standardReport: true },
  { id: 2, bzObjType: 'ANGEBOT_AUFTRAG', standardReport: false },
  { id: 3, bzObjType: 'AUFTRAG', standardReport: false },
  { id: 4, bzObjType: 'AUFTRAG', standardReport: true },
]
test.each([
  ['an order', reports, null, [4, 3, 1, 2]],
  ['an order whose other report was used last', reports, 3, [3, 4, 1, 2]],
  ['an order whose shared report was used last', reports, 2, [4, 3, 2, 1]],
  ['an offer', reports.slice(0, 2), null, [1, 2]],
  ['an offer whose other report was used last', reports.slice(0, 2), 2, [2, 1]],
])('the first report is the default for %s', (_, all, last, ids) => {
  expect(inOrder(all, last).map(({ id }) => id)).toEqual(ids)
})
