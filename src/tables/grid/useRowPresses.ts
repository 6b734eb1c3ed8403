import { type MouseEvent, type TouchEvent, useEffect, useRef } from 'react'

interface Presses {
  onClick: (event: MouseEvent, rowIndex: number) => void
  onLongPress: (rowIndex: number) => void
}

/** In ms. */
const LONG_PRESS = 300

/**
 * Distinguishes clicks from long presses on rows, which have their index in `data-index`. On touch screens the browser
 * sends mouse events after a short tap, so the tap becomes a click.
 */
export function useRowPresses({ onClick, onLongPress }: Presses) {
  const press = useRef<{ row: HTMLElement; timer: ReturnType<typeof setTimeout>; isLong: boolean }>(undefined)
  const cancel = () => {
    clearTimeout(press.current?.timer)
    press.current = undefined
  }
  useEffect(() => () => clearTimeout(press.current?.timer), [])

  const start = (event: MouseEvent | TouchEvent) => {
    cancel()
    const row = rowOf(event.target)
    const controls = extendsSelection(event) ? 'a, input, textarea' : 'button, a, input, textarea'
    if (!row || (event.target as Element).closest(controls)) return
    const timer = setTimeout(() => {
      press.current!.isLong = true
      onLongPress(indexOf(row))
    }, LONG_PRESS)
    press.current = { row, timer, isLong: false }
  }
  return {
    onMouseDown: (event: MouseEvent) => {
      if (event.button === 0) start(event)
    },
    onMouseOut: (event: MouseEvent) => {
      if (press.current && !press.current.row.contains(event.relatedTarget as Node | null)) cancel()
    },
    onMouseUp: (event: MouseEvent) => {
      const pressed = press.current
      if (event.button !== 0 || !pressed) return
      cancel()
      if (!pressed.isLong) onClick(event, indexOf(pressed.row))
    },
    onTouchStart: (event: TouchEvent) => {
      if (event.touches.length === 1) start(event)
      else cancel()
    },
    onTouchMove: cancel,
    onDragStart: cancel,
    onTouchEnd: (event: TouchEvent) => {
      // Otherwise the browser would send a click afterwards.
      if (press.current?.isLong && event.cancelable) event.preventDefault()
      cancel()
    },
  }
}

/** With these keys a click means the row, even on a button in it. */
export const extendsSelection = ({ shiftKey, ctrlKey, metaKey }: MouseEvent | TouchEvent) =>
  shiftKey || ctrlKey || metaKey

export const rowOf = (target: EventTarget) => (target as Element).closest<HTMLElement>('[data-index]')
export const indexOf = (row: HTMLElement) => Number(row.dataset.index)
