import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useRoomForKeyboard } from './screenKeyboard.ts'

test.each([
  ['the keyboard has moved another element below the finger', { height: 400, place: 100, detail: 1 }, false],
  ['the keyboard has not moved', { height: 800, place: 100, detail: 1 }, true],
  ['the user taps elsewhere', { height: 400, place: 300, detail: 1 }, true],
  ['the click comes from a key', { height: 400, place: 100, detail: 0 }, true],
])('a second quick tap when %s', (_, { height, place, detail }, isHeard) => {
  const view = Object.assign(new EventTarget(), { height: 800 })
  vi.stubGlobal('visualViewport', view)
  const { unmount } = renderHook(useRoomForKeyboard)
  const onClick = vi.fn()
  const tap = (clientY: number) => {
    const button = document.body.appendChild(document.createElement('button'))
    button.addEventListener('click', onClick)
    button.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true, clientX: 50, clientY }))
    return button
  }
  tap(100)
  view.height = height
  tap(place).dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail }))
  expect(onClick).toHaveBeenCalledTimes(isHeard ? 1 : 0)
  unmount()
  vi.unstubAllGlobals()
})
