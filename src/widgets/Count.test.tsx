import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { Count } from './Count.tsx'

it('shows a missing answer differently from no records', () => {
  const { container, rerender } = render(<Count of={0} />)
  expect(container.childElementCount).toBe(0)
  rerender(<Count of={0} failed />)
  screen.getByRole('img', { name: 'Nicht geladen' })
  rerender(<Count of={5} pending />)
  expect(container.childElementCount).toBe(1)
  expect(container.textContent, 'the number of an earlier choice').toBe('')
})
