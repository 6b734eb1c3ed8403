import { act, render, renderHook, waitFor } from '@testing-library/react'
import { Activity, useLayoutEffect } from 'react'
import { NEVER, type Observable, Subject } from 'rxjs'
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest'
import { reconnected } from './apiClient.tsx'
import { useEntityChanged, useEntityEventsContext } from './events.tsx'
import { askAhead, forgetRecords, knownAnswer } from './knownAnswers.ts'
import { type DataFilter, listQueryOf } from './request.ts'
import { useDataMutation } from './save.ts'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 1000 })
})
afterAll(() => session.stop())
afterEach(() => session.sandbox.faults.clear())

/** Renders a list of customers, sorted by id. */
async function openList(filter: DataFilter = []) {
  /** Every distinct list of rows that was rendered. */
  const drawn = new Set<unknown>()
  const { result, rerender, unmount } = renderHook(
    (props: { filter: DataFilter }) => {
      const list = useDataProvider({
        entity: 'customer',
        data: { id: null, name: null },
        sort: [{ field: 'id', direction: 'ASCENDING' }],
        filter: props.filter,
      })
      if (!list.pending) drawn.add(list.data)
      return list
    },
    { wrapper: session.wrapper, initialProps: { filter } },
  )
  await waitFor(() => expect(result.current?.pending).toBe(false))
  const loaded = () => result.current.data.flatMap((row, index) => (row ? [[index, row.id]] : []))
  return { result, rerender, unmount, loaded, drawn }
}
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

/** Records the variables of every list query from now on. */
function watchRequests() {
  const asked: Record<string, unknown>[] = []
  const send = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    for (const { variables } of [JSON.parse(String(init?.body))].flat()) if (variables.querySize) asked.push(variables)
    return send(input, init)
  })
  return asked
}

describe('a long list', () => {
  it('puts pages in their positions, in whatever order they arrive', async () => {
    const { result, loaded } = await openList()
    const ids = session.sandbox
      .store(1)
      .all('customer')
      .map(({ code }) => code as number)
      .sort((a, b) => a - b)
    expect(result.current).toMatchObject({ total: ids.length, loading: false })
    expect(loaded()).toEqual(range(0, 99).map((index) => [index, ids[index]]))

    const asked = watchRequests()
    await act(() => result.current.fetchMore(537, 560))
    await act(() => result.current.fetchMore(ids.length, ids.length + 99))
    expect(asked.map(({ queryPage }) => queryPage)).toEqual([5])
    expect(loaded()).toEqual([...range(0, 99), ...range(500, 599)].map((index) => [index, ids[index]]))
    expect(result.current.data[300]).toBeNull()
  })

  it('loads visible rows one page at a time while scrolling, and immediately afterwards', async () => {
    const { result } = await openList()
    session.sandbox.controls.fault({ on: 'getKunden', delay: 3000 })
    const asked = watchRequests()
    const pages = () => asked.map(({ queryPage }) => queryPage)
    for (const first of [130, 230, 330, 430]) {
      act(() => result.current.visible(first, first + 20))
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
    expect(pages()).toEqual([1])
    await waitFor(() => expect(result.current.data[430]).toBeTruthy(), { timeout: 2500 })
    expect(result.current.data[130]).toBeNull()
    expect(pages()).toEqual([1, 4])
    // Page 1 is still under way.
    await act(() => result.current.fetchMore(100, 199))
    expect(result.current.data[130]).toBeTruthy()
    expect(pages()).toEqual([1, 4])
  })

  it('reloads only the visible page after a change, and others when they become visible', async () => {
    const { result } = await openList()
    await act(() => result.current.fetchMore(100, 599))
    act(() => result.current.visible(240, 260))
    const [first, last] = [10, 250].map((index) => result.current.data[index]!.id)
    for (const code of [first, last]) session.sandbox.controls.put('customer', { code, name: 'Neu GmbH' })
    const asked = watchRequests()
    await act(() => result.current.refetch())
    expect(asked.map(({ queryPage }) => queryPage)).toEqual([2])
    const names = () => [10, 250].map((index) => result.current.data[index]!.name === 'Neu GmbH')
    expect(names()).toEqual([false, true])
    act(() => result.current.visible(0, 20))
    await waitFor(() => expect(names()).toEqual([true, true]))
    expect(asked).toHaveLength(2)
  })

  it('keeps the same objects when a reload returns the same rows', async () => {
    const { result, rerender, drawn } = await openList()
    const settled = () => waitFor(() => expect(result.current.loading).toBe(false))
    rerender({ filter: [{ id: { $eq: 1 } }] })
    await settled()
    drawn.clear()
    rerender({ filter: [] })
    await settled()
    expect(drawn.size).toBe(1)
  })

  it('retries when the first request has failed', async () => {
    const failures = vi.spyOn(console, 'error').mockImplementation(() => {})
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    try {
      session.sandbox.controls.fault({ on: 'getKunden', status: 500 })
      const { result } = await openList([{ id: { $eq: 5 } }])
      expect(result.current).toMatchObject({ failed: true, data: [] })
      await act(() => vi.advanceTimersByTimeAsync(10_000))
      await waitFor(() => expect(result.current).toMatchObject({ failed: false, data: [{ id: 5 }] }))

      const long = await openList()
      failures.mockClear()
      session.sandbox.controls.fault({ on: 'getKunden', status: 500 })
      act(() => long.result.current.visible(500, 520))
      await waitFor(() => expect(failures).toHaveBeenCalled())
      expect(long.result.current.data[510]).toBeFalsy()
      await act(() => vi.advanceTimersByTimeAsync(10_000))
      await waitFor(() => expect(long.result.current.data[510]).toBeTruthy())
    } finally {
      vi.useRealTimers()
    }
  })

  it('continues after a page has failed', async () => {
    const { result } = await openList()
    vi.spyOn(console, 'error').mockImplementation(() => {})
    session.sandbox.controls.fault({ on: 'getKunden', status: 500 })
    await act(() => expect(result.current.fetchMore(100, 199)).rejects.toThrow())
    expect(result.current.data).toHaveLength(100)
    await act(() => result.current.fetchMore(100, 199))
    expect(result.current.data).toHaveLength(200)
  })

  it('keeps its rows in place during a reload', async () => {
    const { result } = await openList()
    await act(() => result.current.fetchMore(100, 199))
    session.sandbox.controls.put('customer', { code: result.current.data[3]!.id, name: 'Neu GmbH' })
    session.sandbox.controls.put('customer', { code: result.current.data[110]!.id, name: 'Alt GmbH' })

    const asked = watchRequests()
    let calls: Promise<void>[] = []
    act(() => {
      calls = range(1, 5).map(() => result.current.refetch())
    })
    expect(result.current).toMatchObject({ pending: true })
    expect(result.current.data).toHaveLength(200)
    await act(() => Promise.all(calls))
    // Two pages, each loaded twice: once immediately and once for the four calls during that.
    expect(asked).toHaveLength(4)
    expect([3, 110].map((index) => result.current.data[index]!.name)).toEqual(['Neu GmbH', 'Alt GmbH'])
  })

  it('shows changes when it is live', async () => {
    const list = renderHook(
      () => ({
        rows: useDataProvider({ live: true, entity: 'customer', data: { id: null, name: null } }),
        save: useDataMutation({ entity: 'customer', responseData: { id: null } })[0],
      }),
      { wrapper: session.wrapper },
    ).result
    await waitFor(() => expect(list.current?.rows.pending).toBe(false))
    await act(() => list.current.rows.fetchMore(100, 199))
    const { id } = list.current.rows.data[150]!
    await act(() => list.current.save({ id, name: 'Neu GmbH' }))
    await waitFor(() => expect(list.current.rows.data[150]?.name).toBe('Neu GmbH'))
    expect(list.current.rows.data).toHaveLength(200)
  })

  it('shows the new name of a linked record, and reloads only the visible pages that contain it', async () => {
    const company = { data: { customer: { id: null, name: null } } }
    const { result } = renderHook(
      () => ({
        rows: useDataProvider({
          live: true,
          entity: 'contact',
          data: { id: null, businessPartner: company },
          filter: [{ businessPartnerType: { $eq: 'KUNDE' } }],
        }),
        save: useDataMutation({ entity: 'customer', responseData: { id: null } })[0],
      }),
      { wrapper: session.wrapper },
    )
    await waitFor(() => expect(result.current?.rows.pending).toBe(false))
    await act(() => result.current.rows.fetchMore(100, 199))
    act(() => result.current.rows.visible(0, 20))
    const companyAt = (index: number) => result.current.rows.data[index]!.businessPartner!.data!
    const rename = ({ id }: { id: number }) => act(() => result.current.save({ id, name: 'Umbenannt GmbH' }))
    const asked = watchRequests()
    const pages = () => asked.map(({ queryPage = 0 }) => queryPage)

    await rename(companyAt(150))
    await rename(companyAt(5))
    await waitFor(() => expect(companyAt(5).name).toBe('Umbenannt GmbH'))
    expect(pages()).toEqual([0])
    act(() => result.current.rows.visible(140, 160))
    await waitFor(() => expect(companyAt(150).name).toBe('Umbenannt GmbH'))
    expect(pages()).toEqual([0, 1])
  })

  it('ignores an older response that arrives after a reload', async () => {
    const { result } = await openList()
    session.sandbox.controls.fault({ on: 'getKunden', delay: 300 })
    let late = Promise.resolve()
    act(() => {
      late = result.current.fetchMore(100, 199)
    })
    // The late response was read before the change.
    await new Promise((resolve) => setTimeout(resolve, 50))
    await act(() => result.current.refetch())
    const renewed = result.current.data
    await act(() => late)
    expect(result.current.data).toBe(renewed)
  })
})

describe('another filter', () => {
  it('never shows the late response to the previous one', async () => {
    const { result, rerender } = await openList()
    const [first, second] = [5, 9].map((index) => result.current.data[index]!.id)
    session.sandbox.controls.fault({ on: 'getKunden', delay: 200 })
    rerender({ filter: [{ id: { $eq: first } }] })
    // The old rows stay until the new ones arrive.
    expect(result.current).toMatchObject({ pending: true, total: expect.any(Number) })
    expect(result.current.data).toHaveLength(100)
    await new Promise((resolve) => setTimeout(resolve, 30))
    rerender({ filter: [{ id: { $eq: second } }] })
    await waitFor(() => expect(result.current.data.map((row) => row!.id)).toEqual([second]))
    await new Promise((resolve) => setTimeout(resolve, 300))
    expect(result.current.data.map((row) => row!.id)).toEqual([second])
  })

  it('reports a failure and shows no rows of the previous filter', async () => {
    const { result, rerender } = await openList()
    session.sandbox.controls.fault({ on: 'getKunden', code: 'KAPUTT' })
    vi.spyOn(console, 'error').mockImplementation(() => {})
    rerender({ filter: [{ name: { $eq: 'x' } }] })
    await waitFor(() => expect(result.current).toMatchObject({ pending: false, loading: false, failed: true }))
    expect(result.current).toMatchObject({ data: [], total: 0 })

    // Returning to a filter sends a new request.
    rerender({ filter: [{ name: { $eq: 'y' } }] })
    rerender({ filter: [{ name: { $eq: 'x' } }] })
    expect(result.current).toMatchObject({ pending: true, loading: true, failed: false })
  })
})

it.each([
  ['shown in the first render when it has arrived', 300],
  ['awaited while it is in progress', 0],
])('the response to a request sent in advance is %s', async (_, headStart) => {
  const request = { untyped: true, entity: 'customer', data: { name: null }, filter: [{ id: { $eq: 20 } }] } as const
  const pictures: boolean[] = []
  const { result, rerender } = renderHook(
    ({ isOpen }) => {
      const list = useDataProvider({ ...request, skip: !isOpen }, 1)
      useLayoutEffect(() => {
        if (isOpen) pictures.push(list.pending)
      })
      return list
    },
    { wrapper: session.wrapper, initialProps: { isOpen: false } },
  )
  await waitFor(() => expect(result.current).toBeTruthy())
  const asked = watchRequests()
  askAhead(session.client, listQueryOf(JSON.stringify(request), 1), {}, NEVER)
  await act(() => new Promise((resolve) => setTimeout(resolve, headStart)))
  rerender({ isOpen: true })
  await waitFor(() => expect(result.current).toMatchObject({ loading: false, data: [{ id: 20 }] }))
  expect(pictures[0]).toBe(headStart === 0)
  expect(asked).toHaveLength(1)
})

/** Requests a record in advance, as opening a form does, and opens it later. */
async function askForRecord(id: number) {
  const request = { untyped: true, entity: 'customer', data: { name: null }, filter: [{ id: { $eq: id } }] } as const
  const { result, rerender } = renderHook(({ isOpen }) => useDataProvider({ ...request, skip: !isOpen }, 1), {
    wrapper: session.wrapper,
    initialProps: { isOpen: false },
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  const ask = async (news: Observable<unknown> = NEVER) => {
    askAhead(session.client, listQueryOf(JSON.stringify(request), 1), {}, news)
    await act(() => new Promise((resolve) => setTimeout(resolve, 300)))
  }
  return { result, ask, open: () => rerender({ isOpen: true }), close: () => rerender({ isOpen: false }) }
}

const rename = (code: number) => session.sandbox.store(1).put('customer', { code, name: 'Umbenannt GmbH' }, { by: 2 })
it.each<[string, (id: number, tools: { save: (input: object) => unknown; stopListening: () => void }) => unknown]>([
  ['this page', (id, { save }) => save({ id, name: 'Umbenannt GmbH' })],
  ['a colleague', rename],
  [
    'a colleague while no list or preview listens',
    async (id, { stopListening }) => {
      stopListening()
      await new Promise((resolve) => setTimeout(resolve, 1100))
      rename(id)
    },
  ],
  [
    'a colleague while the connection was lost',
    (id) => {
      session.sandbox.store(1).get('customer', id)!.name = 'Umbenannt GmbH'
      reconnected.next()
    },
  ],
])('an old version of a record is not shown after a change by %s', async (_, change) => {
  const [id, other] = [23, 24]
  session.sandbox.store(1).get('customer', id)!.name = 'Alt GmbH'
  const request = { entity: 'customer', data: { name: null }, filter: [{ id: { $eq: id } }] } as const
  const heard = vi.fn()
  const { result, rerender } = renderHook(
    ({ isOpen, disabled }) => {
      useEntityChanged({ entity: 'customer', disabled, onEntityChanged: ({ objCode }) => heard(objCode) })
      const [save] = useDataMutation({ entity: 'customer', responseData: { id: null } })
      return { save, record: useDataProvider({ ...request, skip: !isOpen }, 1) }
    },
    { wrapper: session.wrapper, initialProps: { isOpen: true, disabled: false } },
  )
  await waitFor(() => expect(result.current?.record.data).toMatchObject([{ name: 'Alt GmbH' }]))
  await waitFor(() => (rename(other), expect(heard).toHaveBeenCalledWith(other)))
  rerender({ isOpen: false, disabled: false })
  const stopListening = () => rerender({ isOpen: false, disabled: true })
  await act(async () => change(id, { ...result.current, stopListening }))
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)))
  rerender({ isOpen: true, disabled: false })
  expect(result.current.record.data).toEqual([])
  await waitFor(() => expect(result.current.record.data).toMatchObject([{ name: 'Umbenannt GmbH' }]))
})

it('an answer that may be older than a change is not cached', () => {
  const request = { entity: 'customer', data: { name: null }, filter: [{ id: { $eq: 25 } }] }
  const known = () => knownAnswer(session.client, listQueryOf(JSON.stringify(request), 1))
  const { changeCount, keep } = known()
  const countWhenAsked = changeCount()
  forgetRecords(session.client, (entity) => entity === 'customer')
  keep({ rows: [{ id: 25, name: 'Alt' }], total: 1 }, countWhenAsked)
  expect(known().known).toBeUndefined()
  keep({ rows: [{ id: 25, name: 'Neu' }], total: 1 }, changeCount())
  expect(known().known?.rows).toEqual([{ id: 25, name: 'Neu' }])
})

it('data that was requested in advance but never shown is requested again', async () => {
  const { result, ask, open } = await askForRecord(21)
  await ask()
  session.sandbox.store(1).get('customer', 21)!.name = 'Inzwischen GmbH'
  await ask()
  open()
  expect(result.current).toMatchObject({ loading: false, data: [{ name: 'Inzwischen GmbH' }] })
})

it('data that was requested in advance is requested again after a change', async () => {
  const { result, ask, open } = await askForRecord(23)
  const news = new Subject()
  await ask(news)
  session.sandbox.store(1).get('customer', 23)!.name = 'Inzwischen GmbH'
  news.next({})
  open()
  await waitFor(() => expect(result.current).toMatchObject({ loading: false, data: [{ name: 'Inzwischen GmbH' }] }))
})

it('a refused request sent in advance is reported as failed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { result, ask, open } = await askForRecord(22)
  session.sandbox.controls.fault({ on: 'getKunden', code: 'KAPUTT' })
  await ask()
  open()
  await waitFor(() => expect(result.current).toMatchObject({ pending: false, loading: false, failed: true }))
  await act(() => result.current.refetch())
  expect(result.current).toMatchObject({ failed: false, data: [{ id: 22 }] })
})

it('a record requested by id takes over the result of a save, and is only reloaded if fields are missing', async () => {
  const fields = { id: null, name: null, city: null } as const
  const { result } = renderHook(
    () => ({
      record: useDataProvider({ live: true, entity: 'customer', data: fields, filter: [{ id: { $in: [24] } }] }),
      save: useDataMutation({ entity: 'customer', responseData: fields })[0],
      saveBriefly: useDataMutation({ entity: 'customer', responseData: { id: null } })[0],
      saveInForm: useDataMutation({ entity: 'customer', responseData: { id: null, name: null, street: null } })[0],
    }),
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current?.record.loading).toBe(false))
  const asked = watchRequests()
  const shown = () => result.current.record.data[0]?.name
  await act(() => result.current.save({ id: 24, name: 'Neu GmbH' }))
  expect(shown()).toBe('Neu GmbH')
  await act(() => result.current.saveBriefly({ id: 24, name: 'Neuer GmbH' }))
  await waitFor(() => expect(shown()).toBe('Neuer GmbH'))
  expect(asked).toHaveLength(1)
  session.sandbox.controls.fault({ on: 'getKunden', status: 502 })
  await act(() => result.current.saveInForm({ id: 24, name: 'Neueste GmbH' }))
  expect(shown()).toBe('Neueste GmbH')
})

it('a record that is still loading does not count as missing when another one changes', async () => {
  const seen: unknown[] = []
  const { result, rerender } = renderHook(
    ({ id }) => {
      const { data, pending } = useDataProvider({
        live: true,
        entity: 'customer',
        data: { id: null },
        filter: [{ id: { $in: [id] } }],
      })
      if (!pending) seen.push(data[0]?.id)
      return useEntityEventsContext()
    },
    { wrapper: session.wrapper, initialProps: { id: 26 } },
  )
  await waitFor(() => expect(seen).toEqual([26]))
  session.sandbox.controls.fault({ on: 'getKunden', delay: 100 })
  rerender({ id: 27 })
  await act(async () => result.current.emit({ type: 'upsert', entity: 'customer', data: { id: 28 } }))
  await waitFor(() => expect(seen).toContain(27))
  expect(seen.slice(1)).not.toContain(26)
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)))
})

it('counts as loading until a change that came before the first answer is loaded, too', async () => {
  const asked = watchRequests()
  const requestsWhenLoaded: number[] = []
  session.sandbox.controls.fault({ on: 'getKunden', delay: 100 })
  const { result } = renderHook(
    () => {
      const filter = [{ id: { $eq: 29 } }]
      const { loading } = useDataProvider({ live: true, entity: 'customer', data: { name: null }, filter })
      if (!loading) requestsWhenLoaded.push(asked.length)
      return useEntityEventsContext()
    },
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current).toBeTruthy())
  await act(async () => result.current.emit({ type: 'upsert', entity: 'customer', data: { id: 29 } }))
  await waitFor(() => expect(requestsWhenLoaded).toEqual([2]))
})

it('sends no request while it is skipped', async () => {
  const asked = watchRequests()
  const { result } = renderHook(() => useDataProvider({ entity: 'customer', data: { id: null }, skip: true }), {
    wrapper: session.wrapper,
  })
  await waitFor(() => expect(result.current).toMatchObject({ data: [], total: 0, loading: false, pending: false }))
  expect(asked).toEqual([])
})

it('a hidden tab shows data that another component has loaded in the meantime', async () => {
  const Groups = () => {
    const request = { entity: 'paymentKind', data: { id: null }, once: true } as const
    return useDataProvider(request).pending ? 'pending' : 'loaded'
  }
  // The same element at every render, so that opening the tab does not render it again.
  const content = (
    <p>
      <Groups />
    </p>
  )
  const tabs = (isOpen: boolean) => (
    <>
      <Activity mode={isOpen ? 'visible' : 'hidden'}>{content}</Activity>
      <b>
        <Groups />
      </b>
    </>
  )
  const { container, rerender } = render(tabs(false), { wrapper: session.wrapper })
  await waitFor(() => expect(container.querySelector('b')?.textContent).toBe('loaded'))
  rerender(tabs(true))
  expect(container.querySelector('p')?.textContent).toBe('loaded')
})
