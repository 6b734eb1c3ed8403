import { act } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { closeNotice } from '../core/notify.ts'
import { useDeleteEntity, useDuplicateEntity } from './deleting.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => {
  session.sandbox.faults.clear()
  closeNotice()
})

const stored = (entity: string, id: unknown) => session.sandbox.store(1).get(entity, id)!

it('deletes the allowed records and reports the refused ones with the reason', async () => {
  const { result, events } = await session.open(() => useDeleteEntity()[0])
  for (const code of [9020, 9021, 9022]) session.sandbox.controls.put('customer', { code })
  session.sandbox.controls.lock('KUNDE', '9021')
  const answer = await act(() => result.current.tools({ type: 'customer', ids: [9020, '9021', 9022] }))
  expect(answer).toEqual({
    deleted: [9020, 9022],
    refused: [{ id: '9021', message: expect.stringMatching(/^Gesperrt/), type: 'LOCKED' }],
  })
  expect([9020, 9021, 9022].map((id) => !!stored('customer', id))).toEqual([false, true, false])
  expect(events).toMatchObject([{ type: 'delete', entity: 'customer' }])
})

it('counts records that do not exist any more as deleted', async () => {
  const { result } = await session.open(() => useDeleteEntity()[0])
  for (const code of [9030, 9031]) session.sandbox.controls.put('customer', { code })
  session.sandbox.controls.fault({ on: 'deleteEntity', lost: true })
  const remove = (ids: number[]) => act(() => result.current.tools({ type: 'customer', ids }))
  expect(await remove([9030])).toEqual({ deleted: [9030], refused: [] })
  expect(result.current.messages).toEqual([])
  expect(await remove([9030, 9031])).toEqual({ deleted: [9030, 9031], refused: [] })
})

it('rejects and shows a message when the server does not answer', async () => {
  const { result, events } = await session.open(() => useDeleteEntity()[0])
  session.sandbox.controls.fault({ on: 'deleteEntity', status: 500 })
  await act(() => expect(result.current.tools({ type: 'customer', ids: [30] })).rejects.toThrow())
  expect(result.current.messages).toHaveLength(1)
  expect(events).toEqual([])
})

it('copies only activities', async () => {
  const { result } = await session.open(useDuplicateEntity)
  const count = () => session.sandbox.store(1).all('note').length
  const before = count()
  const note = session.sandbox.store(1).all('note')[0]!
  expect(await result.current.tools({ entity: 'note', id: note.code as number })).toBeNull()
  expect(count()).toBe(before + 1)
  await expect(result.current.tools({ entity: 'ticket', id: 1 })).rejects.toThrow('Invalid source entity type')
})
