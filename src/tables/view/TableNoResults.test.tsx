import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { TableStateBagProvider } from '../grid/stateBag.tsx'
import { TableTroubleContext } from './contexts.tsx'
import { TableNoResults } from './TableNoResults.tsx'

test('a list that could not be loaded tries again when the network is back', () => {
  const retry = vi.fn()
  const show = (trouble: { retry?: () => void }) => (
    <TableStateBagProvider>
      <TableTroubleContext value={trouble}>
        <TableNoResults />
      </TableTroubleContext>
    </TableStateBagProvider>
  )
  const { rerender } = render(show({ retry }))
  expect(screen.getByRole('alert')).toBeTruthy()
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
  rerender(show({}))
  act(() => void window.dispatchEvent(new Event('online')))
  expect(retry).toHaveBeenCalledOnce()
})
