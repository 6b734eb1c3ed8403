import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, it } from 'vitest'
import { startTestSession } from '../data/testSession.tsx'
import { useGroupedPickerItems } from './groupedItems.ts'

it('loads further values again after the list was closed', async () => {
  const session = await startTestSession({ customers: 400 })
  const wanted = {
    parentEntityType: 'note' as const,
    field: 'businessPartner.data.id',
    sortBy: 'name',
    filterBy: ['name'],
    settingsFilters: [],
    query: '',
  } satisfies Parameters<typeof useGroupedPickerItems>[0]
  const { result, rerender } = renderHook(({ isOpen }) => useGroupedPickerItems(isOpen ? wanted : undefined), {
    wrapper: session.wrapper,
    initialProps: { isOpen: false },
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  const scroll = async () => {
    rerender({ isOpen: true })
    await waitFor(() => expect(result.current).toMatchObject({ loading: false, totalCount: expect.any(Number) }))
    await act(() => result.current.fetchMore())
    return result.current.nodes[150]!
  }
  const { id, name } = await scroll()
  rerender({ isOpen: false })
  session.sandbox.store(1).put('customer', { code: Number(id), name: `${name} & Söhne` })
  expect((await scroll()).name).toBe(`${name} & Söhne`)
  await session.stop()
})
