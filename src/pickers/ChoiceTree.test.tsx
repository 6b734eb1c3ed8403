import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ChoiceTree } from './ChoiceTree.tsx'

test('keeps chosen items that the tree does not offer', () => {
  const onChange = vi.fn()
  const hidden = { id: 9 }
  render(<ChoiceTree tree={[{ id: '1', label: 'A' }]} items={[{ id: 1 }]} value={[hidden]} onChange={onChange} />)
  fireEvent.click(screen.getByText('A'))
  expect(onChange).toHaveBeenCalledWith([hidden, { id: 1 }])
})
