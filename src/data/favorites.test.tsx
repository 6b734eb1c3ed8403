import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { useFavoritesRegister } from './favorites.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())

it('filters a list by favourites, and shows nothing if there are none', async () => {
  const { result: favorites } = renderHook(useFavoritesRegister, { wrapper: session.wrapper })
  await waitFor(() => expect(favorites.current).toBeTruthy())
  const request = { untyped: true, entity: 'customer', data: {}, filter: [{ name: { $eq: 'x' } }] } as const
  const filter = () => favorites.current.transformDataRequest(request).filter
  expect(filter()).toEqual([{ $and: [{ name: { $eq: 'x' } }, { id: { $in: ['0'] } }] }])
  await act(() => favorites.current.toggleFavorite('customer', 5))
  await act(() => favorites.current.toggleFavorite('customer', 7))
  await act(() => favorites.current.toggleFavorite('customer', '5'))
  expect(filter()).toEqual([{ $and: [{ name: { $eq: 'x' } }, { id: { $in: [7] } }] }])
})
