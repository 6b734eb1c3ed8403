/*
 * Tests which variables each change of a draft sends, and that a lost answer does not add a
 * booking twice. `heard` passes changes one after another to a single `send`, so what that
 * function remembers between calls counts too. The last test instead drives a whole `Draft` with a
 * fake server that stores lines and can go away.
 */
import type { ApolloClient } from '@apollo/client'
import { expect, test, vi } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import { Draft } from '../document/draft.ts'
import type { Change, DraftRow } from '../document/draftChanges.ts'
import { invoiceDrafts } from './invoiceOperations.ts'

const rows: DraftRow[] = [
  { key: 'a', id: 11 },
  { key: 'b', id: 12 },
]

/** Returns the variables that are sent for some changes. `lines` are the booking lines in the draft. */
async function heard(changes: Change[], lines: AnyRecord[] = rows) {
  const variables: AnyRecord[] = []
  const answer = { id: 'draft', data: { buchungen: lines } }
  const client = {
    mutate: async (request: AnyRecord) => {
      variables.push(request.variables)
      // The proxy gives the same answer under every property name, so one fake serves all the
      // mutations.
      return { data: new Proxy({}, { get: () => answer }) }
    },
    query: async () => ({ data: { getShadowRe: answer } }),
  } as unknown as ApolloClient
  // Order 5 is known only from this data; no change below names it.
  const send = invoiceDrafts.send(client, { id: 'draft', data: { positionList: [], order: [{ id: 5 }] } })
  for (const change of changes) await send(change, rows)
  return variables.map(({ id: _, ...sent }) => sent)
}
const head = (values: AnyRecord): Change => ({ kind: 'head', values, answers: [] })

// The first change names just the delivery note and the second names no document at all, yet both
// must send order 5 and note 7. The emptied discount date goes out as null.
test('names all linked documents with every change of the head', async () => {
  const links = { assignedOrders: [5], assignedDeliveryNotes: [7] }
  expect(
    await heard([head({ inboundDeliveryNote: [{ id: 7 }] }), head({ note: 'Rest folgt', skontoDate: '' })]),
  ).toEqual([
    { invoiceData: {}, relations: links },
    { invoiceData: { notiz: 'Rest folgt', skontoDatum: null }, relations: links },
  ])
})

test('sends only the ids of records, and 0 to remove one', async () => {
  const values = { konto: { id: 4, name: 'Wareneingang' }, costGroup: null }
  expect(await heard([{ kind: 'edit', row: 'b', values }])).toEqual([
    { line: { code: 12, sachkontoCode: 4, kostengruppeCode: 0 } },
  ])
})

test('does not send a tax rate that does not exist', async () => {
  await expect(heard([{ kind: 'edit', row: 'a', values: { vat: 35 } }])).rejects.toThrow()
})

test('removes several lines one by one', async () => {
  expect(await heard([{ kind: 'remove', rows: ['a', 'b'] }])).toEqual([{ lineCode: 11 }, { lineCode: 12 }])
})

test('a booking is added only once if its answer was lost', async () => {
  vi.useFakeTimers()
  const lines: AnyRecord[] = []
  // While this is true, every request fails, reads included.
  let isAway = false
  const answer = async () => {
    if (isAway) throw new TypeError('fetch failed')
    const answer = { id: 'draft', data: { buchungen: [...lines] } }
    return { data: new Proxy({}, { get: () => answer }) }
  }
  const client = {
    query: answer,
    mutate: async ({ variables: { line } }: AnyRecord) => {
      // `push` returns the new length, which is at least 1, so the line is stored and the server
      // is away before it can answer. Only a request without `line` gets here, which is the adding
      // of a booking.
      if (line) Object.assign(lines.find(({ id }) => id === line.code)!, { note: line.notiz })
      else if (!isAway) isAway = !!lines.push({ id: lines.length + 1 })
      return answer()
    },
  } as unknown as ApolloClient
  const serverDraft = { id: 'draft', data: { positionList: [] } }
  const draft = new Draft(serverDraft.data, {
    send: invoiceDrafts.send(client, serverDraft),
    read: () => invoiceDrafts.read(client, 'draft'),
    renew: async () => serverDraft.data,
  })
  for (const row of ['a', 'b']) {
    draft.change({ kind: 'add', row, values: {} })
    draft.change({ kind: 'edit', row, values: { note: row } })
    draft.leaveRow()
    await vi.advanceTimersByTimeAsync(5000)
    // The first five seconds pass without a server. From here on it answers again, and the draft
    // has five more to recover.
    isAway = false
    await vi.advanceTimersByTimeAsync(5000)
  }
  vi.useRealTimers()
  // A second add after the return would leave more than two lines, and a wrongly matched line
  // would carry the other note.
  expect([draft.rows.map(({ key, note }) => [key, note]), lines.length]).toEqual([
    [
      ['a', 'a'],
      ['b', 'b'],
    ],
    2,
  ])
})
