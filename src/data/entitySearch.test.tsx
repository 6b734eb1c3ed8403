import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { useEntitySearch, useOpenProjectSearch } from './entitySearch.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

async function search<T extends { onChange: (text: string) => void; isLoading: boolean; debouncedValue: string }>(
  useSearch: () => T,
  text: string,
) {
  const { result } = renderHook(useSearch, { wrapper: session.wrapper })
  await waitFor(() => expect(result.current).not.toBeNull())
  act(() => result.current.onChange(text))
  await waitFor(() => expect([result.current.debouncedValue, result.current.isLoading]).toEqual([text, false]))
  return result.current
}

it('finds customers by name and number, and their people from the third letter on', async () => {
  const byNumber = (await search(() => useEntitySearch('customer'), '10012')).results.direct
  expect(byNumber.map(({ number }) => String(number))).toEqual(['10012'])
  const short = (await search(() => useEntitySearch('customer'), 'bö')).results
  expect([short.direct.length > 0, short.related.length]).toEqual([true, 0])
  const { related } = (await search(() => useEntitySearch('customer'), 'Böß')).results
  expect(related.length).toBeGreaterThan(0)
  expect(related.every(({ name }) => name.startsWith('Böß'))).toBe(true)
})

it('finds open projects by the beginning of their number', async () => {
  const { results } = await search(() => useOpenProjectSearch(), 'P1001')
  const closed = session.sandbox
    .store(1)
    .all('project')
    .filter((row) => row.projektStatusCode === 3)
  expect(results.direct.length).toBeGreaterThan(0)
  expect(results.direct.every(({ number }) => String(number).startsWith('P1001'))).toBe(true)
  expect(results.direct.some(({ id }) => closed.some(({ code }) => code === id))).toBe(false)
  expect(results.related).toEqual([])
})
