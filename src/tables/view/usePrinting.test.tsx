/*
 * Runs the print hook on a pending table and checks that it neither loads rows nor prints before
 * the answer is received.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { createTable } from '../grid/table.ts'
import { TableContext } from '../grid/useTable.tsx'
import { usePrintList } from './usePrinting.ts'

test('a list is printed when its rows are those of the present filters', async () => {
  const loadRows = vi.fn(async () => {})
  const table = createTable({ pending: true, loadRows })
  const { result } = renderHook(usePrintList, {
    wrapper: ({ children }) => <TableContext value={table}>{children}</TableContext>,
  })
  const printed = result.current()
  // A change that leaves `pending` as it is must not pass for the answer, so the started call
  // still waits here.
  await act(async () => table.change({}))
  expect([table.state.isPrinting, loadRows.mock.calls.length]).toEqual([false, 0])
  table.receive({ pending: false })()
  await act(() => printed)
  expect(table.state.isPrinting).toBe(true)
})
