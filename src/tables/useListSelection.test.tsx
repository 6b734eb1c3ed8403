import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useEntityEventsContext } from '../data/events.tsx'
import type { AnyRequest } from '../data/request.ts'
import { startTestSession } from '../data/testSession.tsx'
import { createTable } from './grid/table.ts'
import { useListSelection } from './useListSelection.ts'

test('what leaves the list is deselected, except a single or changed record in the preview until another search', async () => {
  const session = await startTestSession({ customers: 3 })
  const filter = [{ name: { $eq: 'Nobody' } }]
  const request: AnyRequest = { untyped: true, entity: 'customer', data: { id: null }, filter }
  const table = createTable({ columns: [] })
  const { result, rerender, unmount } = renderHook(
    ({ hasPreview }) => ({
      kept: useListSelection(table, { request, data: [], isGrouped: false, isAnswered: true, hasPreview }),
      emit: useEntityEventsContext().emit,
    }),
    { wrapper: session.wrapper, initialProps: { hasPreview: true } },
  )
  const select = (...ids: string[]) => act(() => table.setSelectedRows(ids))
  select('1')
  await waitFor(() => expect(result.current.kept).toMatchObject([{ id: 1 }]))
  act(() => table.change({ searchFilterText: 'x' }))
  await waitFor(() => expect(table.state.selectedRowIds).toEqual({}))

  select('2')
  await waitFor(() => expect(result.current.kept).toMatchObject([{ id: 2 }]))
  select('2', '3')
  await waitFor(() => expect(table.state.selectedRowIds).toEqual({}))

  select('1', '3')
  act(() => result.current.emit({ type: 'upsert', entity: 'customer', data: { id: 3 } }))
  await waitFor(() => expect(result.current.kept).toMatchObject([{ id: 1 }, { id: 3 }]))

  rerender({ hasPreview: false })
  select('1')
  await waitFor(() => expect(table.state.selectedRowIds).toEqual({}))
  unmount()
  await session.stop()
})
