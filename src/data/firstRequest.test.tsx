import { act, render, screen, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { forgetPageStarts } from '../core/pageStart.ts'
import { useFirstRequests } from './firstRequest.ts'
import type { DataFilter } from './request.ts'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 20 })
})
afterAll(() => session.stop())

function List({ filter }: { filter: DataFilter }) {
  const request = { untyped: true, first: true, live: true, batch: false, entity: 'customer', filter } as const
  const { data, loading } = useDataProvider({ ...request, data: { name: null } }, 10)
  const cities = useDataProvider({ ...request, data: { city: null } }, 10)
  return loading || cities.loading ? null : <output>{data.length}</output>
}

function Page({ isOpen, filter }: { isOpen: boolean; filter: DataFilter }) {
  useFirstRequests()
  return isOpen ? <List filter={filter} /> : <p>coming</p>
}

/** Returns a function that counts the requests for rows since now. */
function countRequests() {
  const send = vi.spyOn(globalThis, 'fetch').mockClear()
  return () => send.mock.calls.filter(([, init]) => String(init?.body).includes('querySize')).length
}

/** Opens a page whose list comes later. Returns the number of requests for its rows before and after that. */
async function visit(filter: DataFilter = []) {
  const asked = countRequests()
  const page = render(<Page isOpen={false} filter={filter} />, { wrapper: session.wrapper })
  await screen.findByText('coming')
  await new Promise((resolve) => setTimeout(resolve, 50))
  const before = asked()
  page.rerender(<Page isOpen filter={filter} />)
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('10'))
  page.unmount()
  return [before, asked()]
}

it('a page starts with the requests of its last visit, which were sent before it was drawn', async () => {
  expect(await visit()).toEqual([0, 2])
  expect(await visit()).toEqual([2, 2])
  // The user has other filters now.
  expect(await visit([{ id: { $gt: 1 } }])).toEqual([2, 4])
  forgetPageStarts()
  expect(await visit()).toEqual([0, 2])
})

it('the page below a form does not send its requests first', async () => {
  history.replaceState(null, '', '/t-1/more/entity/customer/details/5')
  await visit()
  expect(await visit()).toEqual([0, 2])
  history.replaceState(null, '', '/')
})

it('rows that were requested before the page was drawn are reloaded once, because they may miss a change', async () => {
  await visit()
  const asked = countRequests()
  render(<Page isOpen filter={[]} />, { wrapper: session.wrapper })
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('10'))
  expect(asked()).toBe(2)
  await waitFor(() => expect(asked()).toBe(4), { timeout: 3000 })
})

it('a failed first request is retried only once at a time', async () => {
  await visit()
  session.sandbox.controls.fault({ on: 'getKunden', status: 503, times: 100 })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const asked = countRequests()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  const page = render(<Page isOpen filter={[]} />, { wrapper: session.wrapper })
  await waitFor(() => expect(screen.getByRole('status')).toBeTruthy())
  await act(() => vi.advanceTimersByTimeAsync(9000))
  expect(asked()).toBe(2)
  await act(() => vi.advanceTimersByTimeAsync(5000))
  expect(asked()).toBe(4)
  page.unmount()
  vi.useRealTimers()
  session.sandbox.controls.clearFaults()
})

it('a request that the page has not needed is not repeated', async () => {
  await visit()
  const page = render(<Page isOpen={false} filter={[]} />, { wrapper: session.wrapper })
  await new Promise((resolve) => setTimeout(resolve, 3500))
  page.unmount()
  expect(await visit()).toEqual([0, 2])
})

it('a list is shown even if the storage is full', async () => {
  forgetPageStarts()
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  expect(await visit()).toEqual([0, 2])
})
