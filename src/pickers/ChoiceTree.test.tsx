import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ChoiceTree } from './ChoiceTree.tsx'

test('what is chosen and not offered here stays chosen', () => {
  const onChange = vi.fn()
  const hidden = { id: 9 }
  render(<ChoiceTree tree={[{ id: '1', label: 'A' }]} items={[{ id: 1 }]} value={[hidden]} onChange={onChange} />)
  fireEvent.click(screen.getByText('A'))
  expect(onChange).toHaveBeenCalledWith([hidden, { id: 1 }])
})
