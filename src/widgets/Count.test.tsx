import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { Count } from './Count.tsx'

it('shows a failed request differently from no records', () => {
  const { container, rerender } = render(<Count of={0} />)
  expect(container.childElementCount).toBe(0)
  rerender(<Count of={0} failed />)
  screen.getByRole('img', { name: 'Die Liste konnte nicht geladen werden.' })
})
