import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { reconnected } from '../../data/apiClient.tsx'
import type { EntityEvent } from '../../data/entityChanges.ts'
import type { AnyRecord, AnyRequest } from '../../data/request.ts'
import { useLostCreates } from './lostCreates.ts'

/** The server's records. */
let stored: AnyRecord[] = []
let report = (_event: EntityEvent) => {}
const confirm = vi.fn(async () => false)

const matches = (record: AnyRecord, [name, { $eq, $gt }]: [string, AnyRecord]) =>
  $gt === undefined ? record[name] === $eq : record[name] > $gt
let isAway = false
const read = async ({ filter = [] }: AnyRequest) => {
  if (isAway) throw new Error('offline')
  return stored
    .filter((record) => filter.flatMap(Object.entries).every((condition) => matches(record, condition)))
    .sort((a, b) => b.id - a.id)
}

vi.mock('../../core/user.tsx', () => ({ useUser: () => ({ benutzerCode: 3 }) }))
vi.mock('../../data/readRecords.ts', () => ({ useReadRecords: () => read }))
vi.mock('../../data/events.tsx', () => ({
  useEntityEvents: (listener: typeof report) => {
    report = listener
  },
}))
vi.mock('../../ui/layers/dialogs.tsx', () => ({ useDialogs: () => ({ confirm }) }))
beforeEach(() => confirm.mockClear())

/** Opens a new record, loses the answer to its save, which stores `arrived`, and looks for it. */
async function findLost(
  [entity, , kind]: Parameters<typeof useLostCreates>,
  sent: AnyRecord,
  arrived: AnyRecord[],
  before?: EntityEvent,
) {
  const { result } = renderHook(() => useLostCreates(entity, true, kind))
  await act(async () => {})
  if (before) report(before)
  const find = result.current()
  stored = [...stored, ...arrived]
  return find(sent)
}

test('finds the contact of a supplier, although contacts of customers have higher ids', async () => {
  const [supplier, customer] = [{ businessPartnerType: 'LIEFERANT' }, { businessPartnerType: 'KUNDE' }]
  stored = [
    { ...customer, id: 5000, name: 'Abt' },
    { ...supplier, id: 800, name: 'Abt' },
  ]
  const kind = [{ businessPartnerType: { $eq: 'LIEFERANT' } }]
  const saved = { type: 'upsert', entity: 'contact', data: { ...customer, id: 5001 } } as const
  const arrived = [{ ...supplier, id: 801, name: 'Abt' }]
  expect(await findLost(['contact', true, kind], { ...supplier, name: 'Abt' }, arrived, saved)).toBe(801)
  expect(confirm).not.toHaveBeenCalled()
})

test('finds a ticket by its number, because its id has no order', async () => {
  stored = [{ id: 'f0', number: 1500, title: 'Alt' }]
  expect(await findLost(['ticket', true], { title: 'Neu' }, [{ id: 'a1', number: 1501, title: 'Neu' }])).toBe('a1')
})

test.each([
  ['document', 'the documents of its further files', {}, {}],
  ['appointment', 'the copies of its attendees', { parentId: 0 }, { parentId: 21 }],
] as const)('finds a lost %s, not %s', async (entity, _, original, copy) => {
  stored = [{ ...original, id: 20, title: 'Alt', name: 'Alt' }]
  const sent = { title: 'Plan', name: 'Plan' }
  const arrived = [{ ...sent, ...original, id: 21 }, ...[22, 23].map((id) => ({ ...sent, ...copy, id }))]
  expect(await findLost([entity, true], sent, arrived)).toBe(21)
})

test('asks before a similar record is stored, and repeats the save if there is none', async () => {
  stored = []
  const sent = { name: 'Abt', city: 'Kehl' }
  expect(await findLost(['customer', true], sent, [{ ...sent, id: 1, city: 'Bonn' }])).toBe('unknown')
  expect(confirm).toHaveBeenCalledOnce()
  expect(await findLost(['customer', true], sent, [])).toBe('missing')
  expect(confirm).toHaveBeenCalledOnce()
})

test('finds a record without a question if the form was opened offline', async () => {
  stored = [{ id: 1, name: 'Abt' }]
  isAway = true
  const { result } = renderHook(() => useLostCreates('customer', true))
  await act(async () => {})
  isAway = false
  await act(async () => reconnected.next())
  const find = result.current()
  stored = [...stored, { id: 2, name: 'Abt' }]
  expect(await find({ name: 'Abt' })).toBe(2)
  expect(confirm).not.toHaveBeenCalled()
})
