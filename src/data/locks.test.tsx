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

/** Renders a form that locks its record while it is open. */
function renderForm(id: string) {
  const wrapper = ({ children }: { children: ReactNode }) =>
    session.wrapper({ children: <ObjectLockProvider>{children}</ObjectLockProvider> })
  return renderHook((props: { id: string }) => useObjectLock(customer(props.id), []), {
    wrapper,
    initialProps: { id },
  })
}
async function openMask(id: string) {
  const form = renderForm(id)
  await waitFor(() => expect(form.result.current?.loading).toBe(false))
  return form
}

it('is set when the form opens and removed when it closes', async () => {
  const { result, rerender, unmount } = await openMask('20')
  await waitFor(() => expect(holderOf(20)).toBe(1))
  await waitFor(() =>
    expect(result.current).toMatchObject({ locked: false, user: { id: 1, displayName: expect.any(String) } }),
  )
  rerender({ id: '21' })
  await waitFor(() => expect([holderOf(20), holderOf(21)]).toEqual([undefined, 1]))
  unmount()
  await waitFor(() => expect(holderOf(21)).toBeUndefined())
})

it('stays while another part of the page needs the record', async () => {
  const preview = await openMask('23')
  const form = await openMask('23')
  preview.unmount()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(holderOf(23)).toBe(1)
  form.unmount()
  await waitFor(() => expect(holderOf(23)).toBeUndefined())
})

it('is not requested for a new record', async () => {
  const { result } = await openMask('new')
  expect(result.current).toMatchObject({ locked: false, user: null })
  expect(holderOf('new')).toBeUndefined()
})

it('is renewed, detects that another user has taken the record, and stays unchanged without an answer', async () => {
  const timers = vi.spyOn(globalThis, 'setTimeout')
  const { result } = await openMask('22')
  await waitFor(() => expect(holderOf(22)).toBe(1))
  const tenSecondsLater = () => act(timers.mock.calls.findLast(([, wait]) => wait === 10_000)![0] as () => void)
  const renewed = session.sandbox.locks.all(1, ['KUNDE']).find(({ objPrimaryKey }) => objPrimaryKey === '22')!.until

  tenSecondsLater()
  await waitFor(() =>
    expect(
      session.sandbox.locks.all(1, ['KUNDE']).find(({ objPrimaryKey }) => objPrimaryKey === '22')!.until,
    ).toBeGreaterThan(renewed),
  )
  // The lock has expired, and another user has opened the record.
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

it('can be awaited before saving', async () => {
  session.sandbox.controls.lock('KUNDE', '25')
  session.sandbox.controls.fault({ on: 'setObjectLock', delay: 200 })
  const { result } = renderForm('25')
  await waitFor(() => expect(result.current).toMatchObject({ loading: true, locked: false }))
  expect(await act(() => result.current.known())).toMatchObject({ locked: true, user: { id: 2 } })
})

it('that could not be requested prevents saving but not typing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.lock('KUNDE', '26')
  session.sandbox.controls.fault({ on: 'setObjectLock', status: 500, times: 2 })
  const { result } = renderForm('26')
  await waitFor(() => expect(result.current).toMatchObject({ loading: true, locked: false }))
  expect(await act(() => result.current.known())).toBeUndefined()
  const notices = renderHook(() => useNotices()).result
  expect(notices.current).toMatchObject([{ text: expect.stringContaining('Speichern ist gerade nicht möglich') }])

  // The next request succeeds.
  expect(await act(() => result.current.known())).toMatchObject({ locked: true, user: { id: 2 } })
  expect(notices.current).toEqual([])
})

it('is requested until the server answers, and again before saving if renewals were missed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.fault({ on: 'setObjectLock', status: 500 })
  const { result } = renderForm('27')
  await waitFor(() => expect(holderOf(27)).toBe(1), { timeout: 5000 })
  await waitFor(() => expect(result.current.loading).toBe(false))

  // The computer was asleep, and another user has opened the record.
  release('27')
  session.sandbox.controls.lock('KUNDE', '27')
  const now = Date.now()
  vi.spyOn(Date, 'now').mockImplementation(() => now + 60_000)
  expect(await act(() => result.current.known())).toMatchObject({ locked: true })
})

const wrapper = ({ children }: { children: ReactNode }) =>
  session.wrapper({ children: <LockObjectProvider entity="customer">{children}</LockObjectProvider> })

it('shows the holder of a record in lists, for ids as numbers and as texts', async () => {
  session.sandbox.controls.lock('KUNDE', '30')
  const { result } = renderHook(() => useObjectLocks(), { wrapper })
  await waitFor(() => expect(result.current?.isLocked(30)).toMatchObject({ locked: true, lockedBy: { id: 2 } }))
  expect(result.current.isLocked('30').locked).toBe(true)
  expect(result.current.isLocked(31)).toEqual({ locked: false, lockedBy: null })
  // The server announces this lock as soon as the subscription is active.
  await waitFor(() => {
    session.sandbox.controls.lock('KUNDE', '31')
    expect(result.current.isLocked(31).locked).toBe(true)
  })
})

it('that a list shows makes a form read-only before the server answers', async () => {
  session.sandbox.controls.lock('KUNDE', '32')
  const { result, rerender } = renderHook(
    ({ id }: { id?: string }) => ({
      form: useObjectLock(id ? customer(id) : undefined, id ? [] : undefined),
      list: useObjectLocks(),
    }),
    {
      wrapper: ({ children }) => wrapper({ children: <ObjectLockProvider>{children}</ObjectLockProvider> }),
      initialProps: {},
    },
  )
  await waitFor(() => expect(result.current?.list.isLocked(32).locked).toBe(true))
  session.sandbox.controls.fault({ on: 'setObjectLock', delay: 300 })
  rerender({ id: '32' })
  expect(result.current.form).toMatchObject({ loading: true, locked: true, user: { id: 2 } })
  release('32')
  await waitFor(() => expect(result.current.form).toMatchObject({ loading: false, locked: false }))
})

it('disappears from lists when it expires, because the server does not announce that', async () => {
  const timers = vi.spyOn(globalThis, 'setInterval')
  const halfAMinuteLater = () =>
    act(async () => {
      for (const [tick, wait] of timers.mock.calls) if (wait === 30_000) (tick as () => void)()
    })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.lock('KUNDE', '50')
  const { result } = renderHook(() => useObjectLocks(), { wrapper })
  await waitFor(() => expect(result.current?.isLocked(50).locked).toBe(true))

  session.sandbox.controls.fault({ on: 'getObjectLocks', status: 502 })
  await halfAMinuteLater()
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(result.current.isLocked(50).locked).toBe(true)

  // A colleague has closed the browser.
  release('50')
  await halfAMinuteLater()
  await waitFor(() => expect(result.current.isLocked(50).locked).toBe(false))
})

it('of this page never appears in lists, not even right after the form closes', async () => {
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
  const form = await openMask('40')
  await colleagueOpens('41')
  form.unmount()
  await waitFor(() => expect(holderOf(40)).toBeUndefined())
  await colleagueOpens('42')
  expect(marked).not.toContain('40')
})

it('that the page could not remove before a reload is removed by the next list', async () => {
  const form = await openMask('45')
  const [own] = session.sandbox.locks.all(1, ['KUNDE']).filter(({ objPrimaryKey }) => objPrimaryKey === '45')
  session.sandbox.locks.take({ ...own!, objPrimaryKey: '46' }, 30)
  expect(holderOf(46)).toBe(1)
  renderHook(() => useObjectLocks(), { wrapper })
  await waitFor(() => expect(holderOf(46)).toBeUndefined())
  expect(holderOf(45), 'the open form keeps its lock').toBe(1)
  form.unmount()
})

it('of this page does not make lists reload', async () => {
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
  /** Counts the requests for locks after the last one has been sent. */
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
