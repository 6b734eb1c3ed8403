import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { closeNotice, useNotices } from '../core/notify.ts'
import { useDeleteEntity, useDuplicateEntity } from './deleting.ts'
import type { EntityEvent } from './entityChanges.ts'
import { useAskAgain, useEntityChanged, useEntityChangedRefetch, useEntityEvents } from './events.tsx'
import type { AnyRecord } from './request.ts'
import { mapInputToApi, type RelationInput, useDataMutation } from './save.ts'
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

/** Renders a screen that records change events and messages. */
async function open<T>(useTools: () => T) {
  const events: EntityEvent[] = []
  const { result } = renderHook(
    () => {
      useEntityEvents((event) => events.push(event))
      return { tools: useTools(), messages: useNotices().map(({ text }) => text) }
    },
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current).toBeTruthy())
  return { result, events }
}

describe('saving', () => {
  const openMask = () => open(() => useDataMutation({ entity: 'customer', responseData: { id: null, name: null } })[0])

  it("sends the changes with the server's field names and notifies the page", async () => {
    const { result, events } = await openMask()
    const answer = await act(() =>
      result.current.tools(
        {
          id: 6,
          name: 'Neu GmbH',
          city: undefined,
          mainContact: { id: 5 },
          customFieldList: [{ key: 501, value: 'x' }],
        },
        { relations: { bankAccounts: { addModify: [{ iBAN: 'DE02120300000000202051' }] } } },
      ),
    )
    expect(answer.saved).toMatchObject({ id: 6, name: 'Neu GmbH' })
    expect(stored('customer', 6)).toMatchObject({
      name: 'Neu GmbH',
      ort: expect.any(String),
      customFields: [{ key: 501 }],
    })
    expect(stored('customer', 6).bankverbindungen).toMatchObject([{ iBAN: 'DE02120300000000202051' }])
    expect(events).toMatchObject([{ type: 'upsert', entity: 'customer', data: answer.saved, isNew: false }])
  })

  it('translates related records and keeps those without changes', async () => {
    const { result } = await open(
      () =>
        useDataMutation({ entity: 'appointment', responseData: { appointmentAttendeeList: [{ userId: null }] } })[0],
    )
    const save = async (appointmentAttendeeList: RelationInput) => {
      const { saved } = await act(() => result.current.tools({ id: 1 }, { relations: { appointmentAttendeeList } }))
      return saved?.appointmentAttendeeList.map(({ id, userId }: AnyRecord) => [id, userId])
    }
    const before = (await save({ add: [] })) ?? []
    const after = (await save({ add: [{ userId: 4 }] })) ?? []
    expect(after).toEqual([...before, [expect.any(Number), 4]])
    expect(await save({ remove: [after.at(-1)![0]] })).toEqual(before)
  })

  it('names the field that the server refuses', async () => {
    const { result, events } = await openMask()
    session.sandbox.controls.fault({ on: 'upsertKunde', code: 'BzObject_NumberAlreadyExist', property: 'NUMMER' })
    const { saved, failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
    expect(saved).toBeUndefined()
    expect(failed?.errors).toMatchObject([{ code: 'BzObject_NumberAlreadyExist', property: 'number' }])
    // The form shows the error beside the field.
    expect(result.current.messages).toEqual([])
    expect(events).toEqual([])
  })

  it.each([
    ['the server fails', { status: 500 }, 0],
    ['the record is refused', { code: 'KAPUTT' }, 1],
  ])('shows a message when %s', async (_, fault, objections) => {
    const { result } = await openMask()
    session.sandbox.controls.fault({ on: 'upsertKunde', ...fault })
    const { failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
    expect(failed?.errors).toHaveLength(objections)
    expect(result.current.messages).toHaveLength(1)
  })

  it('shows a message when the token has expired and cannot be renewed', async () => {
    const { result } = await openMask()
    session.sandbox.controls.expireTokens()
    session.sandbox.controls.fault({ on: '/api/Auth/RefreshToken', status: 500, times: 3 })
    const { failed } = await act(() => result.current.tools({ id: 6, name: 'x' }))
    expect(failed).toBeTruthy()
    expect(result.current.messages).toHaveLength(1)
  })

  it('drops unknown fields, and nested records unless they are requested', () => {
    const mainContact = { __typename: 'Ansprechpartner', id: 5 }
    const input = { __typename: 'Kunde', name: 'A', city: undefined, short: null, mainContact, toString: 1 }
    expect(mapInputToApi('customer', input)).toEqual({ name: 'A', kuerzel: null })
    expect(mapInputToApi('customer', input, true)).toEqual({
      name: 'A',
      kuerzel: null,
      hauptansprechpartner: { id: 5 },
    })
  })
})

describe('deleting', () => {
  it('deletes the allowed records and reports the refused ones with the reason', async () => {
    const { result, events } = await open(() => useDeleteEntity()[0])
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

  it('rejects and shows a message when the server does not answer', async () => {
    const { result, events } = await open(() => useDeleteEntity()[0])
    session.sandbox.controls.fault({ on: 'deleteEntity', status: 500 })
    await act(() => expect(result.current.tools({ type: 'customer', ids: [30] })).rejects.toThrow())
    expect(result.current.messages).toHaveLength(1)
    expect(events).toEqual([])
  })

  it('copies only activities', async () => {
    const { result } = await open(useDuplicateEntity)
    const count = () => session.sandbox.store(1).all('note').length
    const before = count()
    const note = session.sandbox.store(1).all('note')[0]!
    expect(await result.current.tools({ entity: 'note', id: note.code as number })).toBeNull()
    expect(count()).toBe(before + 1)
    await expect(result.current.tools({ entity: 'ticket', id: 1 })).rejects.toThrow('Invalid source entity type')
  })
})

describe('live lists', () => {
  const settled = () => new Promise((resolve) => setTimeout(resolve, 700))
  /** Changes a customer from outside this page. */
  const changeElsewhere = (code: number, by = 2) =>
    session.sandbox.store(1).put('customer', { code, ort: 'Trier' }, { by })

  async function follow() {
    const refetch = vi.fn(() => Promise.resolve())
    const { result } = await open(() => {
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
