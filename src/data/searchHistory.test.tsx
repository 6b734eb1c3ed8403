import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { useSearchHistory } from './searchHistory.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())

it('remembers the last ten records of a kind without duplicates', async () => {
  const { result: history } = renderHook(useSearchHistory, { wrapper: session.wrapper })
  await waitFor(() => expect(history.current).toBeTruthy())
  const ids = () => history.current.lastSearchItems.customer!.map(({ id }) => id)
  for (const id of [...Array.from({ length: 11 }, (_, index) => index), 5])
    act(() => history.current.saveSearchItem('customer', { id: String(id), number: 'K', name: 'N' }))
  expect(ids()).toEqual(['5', '10', '9', '8', '7', '6', '4', '3', '2', '1'])

  // A new record adds both its company and its project.
  const businessPartner = { businessPartnerType: 'KUNDE', data: { id: 77, number: 4, name: 'Neu' } }
  act(() => history.current.saveSearchItem('project', { id: '3', number: 'P-3', name: 'Bau' }))
  act(() => history.current.saveSearchItemFromEnityData({ businessPartner, project: { id: 3, name: 'Umbau' } }))
  expect(ids()[0]).toBe('77')
  expect(history.current.lastSearchItems.project).toMatchObject([{ id: '3', number: 'P-3', name: 'Umbau' }])
  const onServer = () =>
    session.sandbox
      .store(1)
      .all('setting')
      .find(({ name }) => String(name).endsWith('searchHistory'))
  await waitFor(() => expect(onServer()?.value).toContain('Umbau'), { timeout: 4000 })
})
