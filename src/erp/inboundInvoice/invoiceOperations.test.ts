import type { ApolloClient } from '@apollo/client'
import { expect, test } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import type { Change, DraftRow } from '../document/draftCopy.ts'
import { invoiceCopies } from './invoiceOperations.ts'

const rows: DraftRow[] = [
  { key: 'a', id: 11 },
  { key: 'b', id: 12 },
]

/** Returns the variables that are sent for some changes. `lines` are the booking lines in the server's copy. */
async function heard(changes: Change[], lines: AnyRecord[] = rows) {
  const variables: AnyRecord[] = []
  const answer = { id: 'copy', data: { buchungen: lines } }
  const client = {
    mutate: async (request: AnyRecord) => {
      variables.push(request.variables)
      return { data: new Proxy({}, { get: () => answer }) }
    },
    query: async () => ({ data: { getShadowRe: answer } }),
  } as unknown as ApolloClient
  const send = invoiceCopies.send(client, { id: 'copy', data: { positionList: [], order: [{ id: 5 }] } })
  for (const change of changes) await send(change, rows)
  return variables.map(({ id: _, ...sent }) => sent)
}
const head = (values: AnyRecord): Change => ({ kind: 'head', values, answers: [] })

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

test('neither adds a line twice nor removes it twice when an answer was lost', async () => {
  const add: Change = { kind: 'add', row: 'c', values: { konto: null }, isRepeated: true }
  expect(await heard([add], [...rows, { id: 13 }])).toEqual([{ line: { code: 13, sachkontoCode: 0 } }])
  await expect(heard([add])).rejects.toThrow('newly created')
  const remove: Change = { kind: 'remove', rows: ['a', 'b'], isRepeated: true }
  expect(await heard([remove], [{ id: 12 }])).toEqual([{ lineCode: 12 }])
})
