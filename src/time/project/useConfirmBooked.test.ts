import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import type { MaskConfig } from '../../masks/mask.tsx'
import { useConfirmBooked } from './useConfirmBooked.ts'

const confirm = vi.fn(async () => false)
vi.mock('../../ui/layers/dialogs.tsx', () => ({ useDialogs: () => ({ confirm }) }))

const anna = { id: 1, displayName: 'Anna' }
const booked = {
  timeTrackingKind: 'VON_BIS',
  startDateTime: '2026-01-15T10:00:00Z',
  endDateTime: '2026-01-15T11:30:00Z',
  comment: 'Abnahme',
  users: [anna],
  user: anna,
}
const amount = { timeTrackingKind: 'ANZAHL', date: '2026-01-16', amount: 8 }
const forCustomer = (id: number) => ({
  startDateTime: '2026-01-18T10:00:00Z',
  endDateTime: '2026-01-18T11:30:00Z',
  comment: '',
  customer: { id },
})
let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
  session.sandbox.controls.put('timeTracking', {
    code: 9001,
    erfassungArt: 'VON_BIS',
    datumUhrzeitVon: booked.startDateTime,
    datumUhrzeitBis: booked.endDateTime,
    bemerkung: booked.comment,
    benutzerCode: 1,
  })
  session.sandbox.controls.put('timeTracking', {
    code: 9003,
    erfassungArt: 'VON_BIS',
    datumUhrzeitVon: '2026-01-18T10:00:00Z',
    datumUhrzeitBis: '2026-01-18T11:30:00Z',
    sDObjMemberCode: 1,
    benutzerCode: 1,
  })
  session.sandbox.controls.put('timeTracking', {
    code: 9002,
    erfassungArt: 'ANZAHL',
    datum: '2026-01-16T00:00:00Z',
    anzahl: 8,
    bemerkung: booked.comment,
    benutzerCode: 1,
  })
})
afterAll(() => session.stop())

test.each([
  ['the same time', {}, false],
  ['another end', { endDateTime: '2026-01-15T12:00:00Z' }, true],
  ['other work', { comment: 'Montage' }, true],
  ['the same amount', amount, false],
  ['another amount', { ...amount, amount: 7 }, true],
  ['the same amount for another project', { ...amount, project: { id: 3 } }, true],
  ['another day', { ...amount, date: '2026-01-17' }, true],
  ["a colleague's time", { users: [{ id: 2, displayName: 'Ben' }] }, true],
  ['the same time for the same customer', forCustomer(1), false],
  ['the same time for another customer', forCustomer(2), true],
])('asks before the same time is booked twice: %s', async (_, change, isFree) => {
  confirm.mockClear()
  const { result } = await session.open(() => useConfirmBooked({ isCreateMode: true, params: {} } as MaskConfig))
  expect(await result.current.tools({ ...booked, ...change })).toBe(isFree)
  expect(confirm).toHaveBeenCalledTimes(isFree ? 0 : 1)
})
