/*
 * Checks how the hook removes copies from the rows and the total, and how it converts visible
 * indexes back to the server's.
 */
import { renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import type { TableRecord } from '../columns.ts'
import { useWithoutCopies } from './useWithoutCopies.ts'

it('hides copies, but loads the pages in which the server has the visible rows', () => {
  const visible = vi.fn()
  // Rows 2 and 5 are copies and null is a row not loaded yet. Server places 0, 2 and 3 remain.
  const data = [1, 2, 3, null, 5].map((id) => id && { id, parentId: id === 2 || id === 5 ? 1 : 0 })
  const pages = { data, total: 300, visible } as unknown as DataProviderResult<TableRecord | null>
  const { result } = renderHook(() => useWithoutCopies(pages, ({ parentId }) => parentId > 0))
  expect(result.current.data.map((row) => row?.id)).toEqual([1, 3, undefined])
  expect(result.current.total).toBe(298)
  result.current.visible(1, 2)
  // Index 3 is beyond the known rows, so the two hidden copies are added: 3 + 2 = 5.
  result.current.visible(3, 100)
  expect(visible.mock.calls).toEqual([
    [2, 3],
    [5, 102],
  ])
})
