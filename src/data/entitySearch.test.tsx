import { renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { useMatchingContacts, useMatchingRecords } from './entitySearch.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

async function answerOf<T extends { pending: boolean }>(useSearch: () => T) {
  const { result } = renderHook(useSearch, { wrapper: session.wrapper })
  await waitFor(() => expect(result.current?.pending).toBe(false))
  return result.current
}

it('finds customers by name and number, and contacts from the third letter on', async () => {
  const byNumber = await answerOf(() => useMatchingRecords('customer', '10012'))
  expect(byNumber.records.map((row) => String(row?.number))).toEqual(['10012'])
  expect((await answerOf(() => useMatchingRecords('customer', 'bö '))).records.length).toBeGreaterThan(0)
  const byWords = await answerOf(() => useMatchingRecords('customer', 'schwabach, antrieb'))
  expect(byWords.records.map((row) => row?.name)).toEqual(['Antriebstechnik Bößenecker & Söhne, Schwabach'])
  expect((await answerOf(() => useMatchingContacts('KUNDE', 'bö'))).contacts).toEqual([])
  const { contacts } = await answerOf(() => useMatchingContacts('KUNDE', 'Böß'))
  expect(contacts.length).toBeGreaterThan(0)
  expect(contacts.every((person) => person?.name?.startsWith('Böß'))).toBe(true)
})

it('finds open projects by the start of their number', async () => {
  const { records } = await answerOf(() => useMatchingRecords('project', 'P1001'))
  const closed = session.sandbox
    .store(1)
    .all('project')
    .filter((row) => row.projektStatusCode === 3)
  expect(records.length).toBeGreaterThan(0)
  expect(records.every((row) => String(row?.number).startsWith('P1001'))).toBe(true)
  expect(records.some((row) => closed.some(({ code }) => code === row?.id))).toBe(false)
})
