import { act, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import { useNotices } from '../core/notify.ts'
import { LockObjectProvider, type LockSubject, ObjectLockProvider, useObjectLock, useObjectLocks } from './locks.tsx'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())
afterEach(() => session.sandbox.faults.clear())

const holderOf = (id: number | string) => session.sandbox.locks.holder(1, 'KUNDE', String(id))?.code
const release = (id: string) => {
  const [lock] = session.sandbox.locks.all(1, ['KUNDE']).filter(({ objPrimaryKey }) => objPrimaryKey === id)
  if (lock) session.sandbox.locks.remove(1, 'KUNDE', id, lock.application)
}
const customer = (...ids: string[]): LockSubject => ({ subEntityType: 'customer', subEntityIds: ids })

/** A form that holds its record for as long as it is open. */
function renderForm(id: string) {
  const wrapper = ({ children }: { children: ReactNode }) =>
    session.wrapper({ children: <ObjectLockProvider>{children}</ObjectLockProvider> })
  return renderHook((props: { id: string }) => useObjectLock(customer(props.id), []), {
    wrapper,
    initialProps: { id },
  })
}
async function openForm(id: string) {
  const form = renderForm(id)
  await waitFor(() => expect(form.result.current?.loading).toBe(false))
  return form
}

it('is taken with the form and released with it', async () => {
  const { result, rerender, unmount } = await openForm('20')
  await waitFor(() => expect(holderOf(20)).toBe(1))
  await waitFor(() =>
    expect(result.current).toMatchObject({ locked: false, user: { id: 1, displayName: expect.any(String) } }),
  )
  rerender({ id: '21' })
  await waitFor(() => expect([holderOf(20), holderOf(21)]).toEqual([undefined, 1]))
  unmount()
  await waitFor(() => expect(holderOf(21)).toBeUndefined())
})

it('stays as long as something else on the page holds the record', async () => {
  const preview = await openForm('23')
  const form = await openForm('23')
  preview.unmount()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(holderOf(23)).toBe(1)
  form.unmount()
  await waitFor(() => expect(holderOf(23)).toBeUndefined())
})

it('asks for nothing for a record that does not exist yet', async () => {
  const { result } = await openForm('new')
  expect(result.current).toMatchObject({ locked: false, user: null })
  expect(holderOf('new')).toBeUndefined()
})

it('is renewed, notices who took the record meanwhile, and stays cautious without an answer', async () => {
  const timers = vi.spyOn(globalThis, 'setInterval')
  const { result } = await openForm('22')
  await waitFor(() => expect(holderOf(22)).toBe(1))
  const tenSecondsLater = () => act(timers.mock.calls.find(([, wait]) => wait === 10_000)![0] as () => void)
  const renewed = session.sandbox.locks.all(1, ['KUNDE']).find(({ objPrimaryKey }) => objPrimaryKey === '22')!.until

  tenSecondsLater()
  await waitFor(() =>
    expect(
      session.sandbox.locks.all(1, ['KUNDE']).find(({ objPrimaryKey }) => objPrimaryKey === '22')!.until,
    ).toBeGreaterThan(renewed),
  )
  // Our lock has fallen, and a colleague was faster.
  release('22')
  session.sandbox.controls.lock('KUNDE', '22')
  tenSecondsLater()
  await waitFor(() => expect(result.current).toMatchObject({ locked: true, user: { id: 2 } }))

  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.fault({ on: 'setObjectLock', status: 500 })
  tenSecondsLater()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(result.current.locked).toBe(true)

  release('22')
  tenSecondsLater()
  await waitFor(() => expect(result.current.locked).toBe(false))
})

it('is known to whoever saves before the server has answered', async () => {
  session.sandbox.controls.lock('KUNDE', '25')
  session.sandbox.controls.fault({ on: 'setObjectLock', delay: 200 })
  const { result } = renderForm('25')
  await waitFor(() => expect(result.current).toMatchObject({ loading: true, locked: false }))
  expect(await act(() => result.current.known())).toMatchObject({ locked: true, user: { id: 2 } })
})

it('that could not be asked for keeps nobody from typing, but from saving', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.lock('KUNDE', '26')
  session.sandbox.controls.fault({ on: 'setObjectLock', status: 500, times: 2 })
  const { result } = renderForm('26')
  await waitFor(() => expect(result.current).toMatchObject({ loading: true, locked: false }))
  expect(await act(() => result.current.known())).toBeUndefined()
  const notices = renderHook(() => useNotices()).result
  expect(notices.current).toMatchObject([{ text: expect.stringContaining('Speichern ist gerade nicht möglich') }])

  // The next question is answered.
  expect(await act(() => result.current.known())).toMatchObject({ locked: true, user: { id: 2 } })
  expect(notices.current).toEqual([])
})

it('is asked for again until the server has answered, and before a save when renewals were missed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.fault({ on: 'setObjectLock', status: 500 })
  const { result } = renderForm('27')
  await waitFor(() => expect(result.current.loading).toBe(false), { timeout: 5000 })
  expect(holderOf(27)).toBe(1)

  // The computer has slept, and a colleague was there.
  release('27')
  session.sandbox.controls.lock('KUNDE', '27')
  const now = Date.now()
  vi.spyOn(Date, 'now').mockImplementation(() => now + 60_000)
  expect(await act(() => result.current.known())).toMatchObject({ locked: true })
})

const wrapper = ({ children }: { children: ReactNode }) =>
  session.wrapper({ children: <LockObjectProvider entity="customer">{children}</LockObjectProvider> })

it('shows lists who holds which records, numbers and texts alike', async () => {
  session.sandbox.controls.lock('KUNDE', '30')
  const { result } = renderHook(() => useObjectLocks(), { wrapper })
  await waitFor(() => expect(result.current?.isLocked(30)).toMatchObject({ locked: true, lockedBy: { id: 2 } }))
  expect(result.current.isLocked('30').locked).toBe(true)
  expect(result.current.isLocked(31)).toEqual({ locked: false, lockedBy: null })
  // Heard from the server, once the subscription stands.
  await waitFor(() => {
    session.sandbox.controls.lock('KUNDE', '31')
    expect(result.current.isLocked(31).locked).toBe(true)
  })
})

it('of this page is marked in no list, not even for a moment after the form has closed', async () => {
  const marked = new Set<string>()
  const { result } = renderHook(
    () => {
      const locks = useObjectLocks()
      for (const { entityId } of locks.objectLocks) marked.add(entityId)
      return locks
    },
    { wrapper },
  )
  const colleagueOpens = (id: string) =>
    waitFor(() => {
      session.sandbox.controls.lock('KUNDE', id)
      expect(result.current.isLocked(id).locked).toBe(true)
    })
  const form = await openForm('40')
  await colleagueOpens('41')
  form.unmount()
  await waitFor(() => expect(holderOf(40)).toBeUndefined())
  await colleagueOpens('42')
  expect(marked).not.toContain('40')
})

it('of this page makes no list ask again, neither when it is taken nor when it is released', async () => {
  const { result, rerender } = renderHook(
    ({ id }: { id?: string }) => {
      useObjectLock(id ? customer(id) : undefined, id ? [] : undefined)
      return useObjectLocks()
    },
    {
      wrapper: ({ children }) => wrapper({ children: <ObjectLockProvider>{children}</ObjectLockProvider> }),
      initialProps: {},
    },
  )
  const send = vi.spyOn(globalThis, 'fetch')
  const asked = () => send.mock.calls.filter(([, init]) => String(init?.body).includes('getObjectLocks')).length
  /** How often the locks were asked for, once nothing more comes. */
  const settled = async () => {
    let before = -1
    while (before !== asked()) {
      before = asked()
      await new Promise((resolve) => setTimeout(resolve, 1000))
    }
    return before
  }
  await waitFor(() => {
    session.sandbox.controls.lock('KUNDE', '43')
    expect(result.current?.isLocked(43).locked).toBe(true)
  })
  const before = await settled()
  rerender({ id: '44' })
  await waitFor(() => expect(holderOf(44)).toBe(1))
  rerender({})
  await waitFor(() => expect(holderOf(44)).toBeUndefined())
  expect(await settled()).toBe(before)
})
