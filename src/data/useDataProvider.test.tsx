import { renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 400 })
})
afterAll(() => session.stop())

it('loads a long list block by block', async () => {
  const { result } = renderHook(
    () =>
      useDataProvider({ entity: 'customer', data: { name: null }, sort: [{ field: 'id', direction: 'ASCENDING' }] }),
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current?.pending).toBe(false))
  expect(result.current.data).toHaveLength(100)
})
