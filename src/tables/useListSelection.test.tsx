import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useEntityEventsContext } from '../data/events.tsx'
import type { AnyRequest } from '../data/request.ts'
import { startTestSession } from '../data/testSession.tsx'
import { createTable } from './grid/table.ts'
import { useListSelection } from './useListSelection.ts'

test('a record that leaves the list stays selected only if the user has changed it', async () => {
  const session = await startTestSession({ customers: 3 })
  const filter = [{ name: { $eq: 'Nobody' } }]
  const request: AnyRequest = { untyped: true, entity: 'customer', data: { id: null }, filter }
  const state = { isGrouped: false, pending: false, isWhole: false, keepsSelection: true }
  const table = createTable({ columns: [] })
  const { result, rerender, unmount } = renderHook(
    ({ isAnswered }) => {
      useListSelection(table, { request, data: [], isAnswered, ...state })
      return useEntityEventsContext()
    },
    { wrapper: session.wrapper, initialProps: { isAnswered: false } },
  )
  await waitFor(() => expect(result.current).toBeTruthy())
  act(() => table.setSelectedRows(['1']))
  act(() => result.current.emit({ type: 'upsert', entity: 'customer', data: { id: 1 } }))
  rerender({ isAnswered: true })
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(table.state.selectedRowIds).toEqual({ 1: true })

  act(() => table.setSelectedRows(['2']))
  await waitFor(() => expect(table.state.selectedRowIds).toEqual({}))
  unmount()
  await session.stop()
})
