import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { createTable } from '../grid/table.ts'
import { TableContext } from '../grid/useTable.tsx'
import { TableNoResults } from './TableNoResults.tsx'

test('a list that failed to load tries again when the network is back', () => {
  const retry = vi.fn()
  const table = createTable()
  const show = (trouble: { retry?: () => void }) => (
    <TableContext value={table}>
      <TableNoResults {...trouble} />
    </TableContext>
  )
  const { rerender } = render(show({ retry }))
  expect(screen.getByRole('alert')).toBeTruthy()
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
  rerender(show({}))
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
})
