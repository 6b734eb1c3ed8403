/*
 * Checks that resetting the Apollo store makes a mounted grouped list send its groups request
 * again, although its rows are not kept in that store.
 */
import { useApolloClient } from '@apollo/client/react'
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AnyRequest } from '../../data/request.ts'
import { startTestSession } from '../../data/testSession.tsx'
import type { Column } from '../columns.ts'
import { rowKeeper } from '../grid/rows.ts'
import { useGroupedTableData } from './useGroupedTableData.ts'

test('pull to refresh also reloads the groups', async () => {
  const session = await startTestSession({ customers: 20 })
  const request: AnyRequest = { untyped: true, entity: 'customer', data: { id: null } }
  const columns: Column[] = [{ id: 'city' }]
  const { result, unmount } = renderHook(
    () => ({ client: useApolloClient(), list: useGroupedTableData(request, columns, 100) }),
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current?.list.data.length).toBeGreaterThan(0))
  const { data, visible } = result.current.list
  // Without a reported visible area, a refetch of a tree that has rows finds no page to load and
  // sends nothing.
  visible(0, 5, rowKeeper()(data))
  // Watches from here on, so the request of the first load does not count.
  const send = vi.spyOn(globalThis, 'fetch')
  await act(() => result.current.client.resetStore())
  await waitFor(() => expect(send.mock.calls.map(([, init]) => String(init?.body)).join()).toContain('groupBy'))
  unmount()
  await session.stop()
})
