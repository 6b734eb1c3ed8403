import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { closeNotice } from '../core/notify.ts'
import { useAskAgain, useEntityChanged, useEntityChangedRefetch } from './events.tsx'
import { useDataMutation } from './save.ts'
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

describe('live lists', () => {
  const settled = () => new Promise((resolve) => setTimeout(resolve, 700))
  /** Changes a customer from outside this page. */
  const changeElsewhere = (code: number, by = 2) =>
    session.sandbox.store(1).put('customer', { code, ort: 'Trier' }, { by })

  async function follow() {
    const refetch = vi.fn(() => Promise.resolve())
    const { result } = await session.open(() => {
      useEntityChangedRefetch({ entity: 'customer', refetch })
      useEntityChanged({ entity: 'supplier', onEntityChanged: () => {} })
      return useDataMutation({ entity: 'customer', responseData: { id: null } })[0]
    })
    // The first refetch shows that the subscription is active.
    await waitFor(() => (changeElsewhere(40), expect(refetch).toHaveBeenCalled()))
    await settled()
    refetch.mockClear()
    return { refetch, save: (id: number) => act(() => result.current.tools({ id, name: 'Neu GmbH' })) }
  }

  it('refetch once after a change on this page, whenever the server announces it', async () => {
    const { refetch, save } = await follow()
    await save(41)
    await waitFor(() => expect(refetch).toHaveBeenCalledTimes(1))
    session.sandbox.controls.fault({ on: 'upsertKunde', delay: 800 })
    await save(42)
    await settled()
    expect(refetch).toHaveBeenCalledTimes(2)
  })

  it('refetch once after many changes by other users or in another tab of the same user', async () => {
    const { refetch, save } = await follow()
    for (const code of [41, 42, 43]) changeElsewhere(code)
    await settled()
    expect(refetch).toHaveBeenCalledTimes(1)
    await save(41)
    await settled()
    // The same record and user, but from another tab.
    changeElsewhere(41, 1)
    await settled()
    expect(refetch).toHaveBeenCalledTimes(3)
  })

  it('refetch after a change in another tab, even right after changing the same record here', async () => {
    const heard = vi.fn()
    const { result, rerender } = renderHook(
      ({ disabled }) => {
        useEntityChanged({ entity: 'customer', disabled, onEntityChanged: ({ objCode }) => heard(objCode) })
        useEntityChanged({
          entity: 'customer',
          changeType: ['ITEM_DELETED'],
          onEntityChanged: ({ objCode }) => heard(`${objCode} is gone`),
        })
        return useDataMutation({ entity: 'customer', responseData: { id: null } })[0]
      },
      { wrapper: session.wrapper, initialProps: { disabled: true } },
    )
    await waitFor(() => expect(result.current).toBeTruthy())
    await act(() => result.current({ id: 45, name: 'Neu GmbH' }))
    // The subscription started after that change, so the server never announced it there.
    rerender({ disabled: false })
    await waitFor(() => (changeElsewhere(40), expect(heard).toHaveBeenCalledWith(40)))
    changeElsewhere(45, 1)
    await waitFor(() => expect(heard).toHaveBeenCalledWith(45))
    session.sandbox.store(1).remove('customer', 45, 1)
    await waitFor(() => expect(heard).toHaveBeenCalledWith('45 is gone'))
  })

  it('refetch after the connection was lost', async () => {
    const { refetch } = await follow()
    // The page sends no requests, and its token has expired in the meantime. The delay between reconnects is random.
    vi.spyOn(Math, 'random').mockReturnValue(0)
    session.sandbox.controls.expireTokens()
    session.sandbox.controls.dropSockets()
    await waitFor(() => expect(refetch).toHaveBeenCalledTimes(1), { timeout: 8000 })
    changeElsewhere(43)
    await waitFor(() => expect(refetch).toHaveBeenCalledTimes(2))
  }, 15_000)

  it.each([
    ['one subscription', 1, WebSocket.OPEN],
    // Without subscriptions, the page closes the connection.
    ['all subscriptions', 2, WebSocket.CLOSED],
  ])('refetch once after the server has ended %s', async (_, count, connection) => {
    const sent = vi.spyOn(WebSocket.prototype, 'send')
    const { refetch } = await follow()
    const started = () =>
      sent.mock.calls.flatMap(([message], index) => {
        const { type, id } = JSON.parse(String(message))
        return type === 'subscribe' ? [{ id, socket: sent.mock.contexts[index] as WebSocket }] : []
      })
    const before = started()
    expect(before).toHaveLength(2)
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
    try {
      for (const { id, socket } of before.slice(0, count))
        socket.onmessage!({ data: JSON.stringify({ id, type: 'complete' }) } as MessageEvent)
      while (before[0]!.socket.readyState !== connection) await new Promise(setImmediate)
      changeElsewhere(41)
      await vi.advanceTimersByTimeAsync(15_000)
      await vi.waitFor(() => expect(started().length).toBeGreaterThan(before.length))
      await vi.advanceTimersByTimeAsync(5000)
      expect(refetch).toHaveBeenCalledTimes(1)
    } finally {
      vi.useRealTimers()
    }
  })

  it.each([
    ['got lost', new TypeError('Failed to fetch'), 1],
    ['was refused', new CombinedGraphQLErrors({ errors: [{ message: 'No' }] }), 0],
  ])('knows whether to retry after an answer that %s', async (_, error, times) => {
    vi.useFakeTimers()
    const refetch = vi.fn(async () => {})
    renderHook(() => useAskAgain({ error, refetch }))
    await vi.advanceTimersByTimeAsync(15_000)
    vi.useRealTimers()
    expect(refetch).toHaveBeenCalledTimes(times)
  })

  it('retries a failed request', async () => {
    const { refetch } = await follow()
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
    try {
      refetch.mockRejectedValueOnce(new Error('away'))
      changeElsewhere(44)
      await vi.waitFor(() => expect(refetch).toHaveBeenCalledTimes(1))
      await vi.advanceTimersByTimeAsync(20_000)
      expect(refetch).toHaveBeenCalledTimes(2)
    } finally {
      vi.useRealTimers()
    }
  })
})
