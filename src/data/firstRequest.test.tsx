import { render, screen, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { forgetFirstRequests, useFirstRequests } from './firstRequest.ts'
import type { DataFilter } from './request.ts'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 20 })
})
afterAll(() => session.stop())

function List({ filter }: { filter: DataFilter }) {
  const { data, loading } = useDataProvider(
    { untyped: true, first: true, live: true, batch: false, entity: 'customer', data: { name: null }, filter },
    10,
  )
  return loading ? null : <output>{data.length}</output>
}

function Page({ isOpen, filter }: { isOpen: boolean; filter: DataFilter }) {
  useFirstRequests()
  return isOpen ? <List filter={filter} /> : <p>coming</p>
}

/** Opens a page whose list comes later. Returns the number of requests for its rows before and after that. */
async function visit(filter: DataFilter = []) {
  const send = vi.spyOn(globalThis, 'fetch').mockClear()
  const asked = () => send.mock.calls.filter(([, init]) => String(init?.body).includes('querySize')).length
  const page = render(<Page isOpen={false} filter={filter} />, { wrapper: session.wrapper })
  await screen.findByText('coming')
  await new Promise((resolve) => setTimeout(resolve, 50))
  const before = asked()
  page.rerender(<Page isOpen filter={filter} />)
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('10'))
  page.unmount()
  return [before, asked()]
}

it('a list starts with the request of the last visit, which was sent before it was drawn', async () => {
  expect(await visit()).toEqual([0, 1])
  expect(await visit()).toEqual([1, 1])
  // The user has other filters now.
  expect(await visit([{ id: { $gt: 1 } }])).toEqual([1, 2])
  forgetFirstRequests()
  expect(await visit()).toEqual([0, 1])
})

it('a list is shown even if the storage is full', async () => {
  forgetFirstRequests()
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  expect(await visit()).toEqual([0, 1])
})
