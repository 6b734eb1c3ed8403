import { createEvent, fireEvent, render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { DropZone } from './DropZone.tsx'

it.each([
  [false, 1],
  [true, 0],
])('prevents the browser from opening a dropped file (disabled: %s)', (disabled, taken) => {
  const onFiles = vi.fn()
  render(
    <DropZone disabled={disabled} onFiles={onFiles}>
      here
    </DropZone>,
  )
  const zone = screen.getByText('here')
  const dataTransfer = { types: ['Files'], files: [new File(['1'], 'a.txt')], dropEffect: 'copy' }
  for (const make of [createEvent.dragOver, createEvent.drop]) {
    const event = make(zone, { dataTransfer })
    fireEvent(zone, event)
    expect(event.defaultPrevented).toBe(true)
  }
  expect(onFiles).toHaveBeenCalledTimes(taken)
})
