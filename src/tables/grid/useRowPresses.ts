import { type MouseEvent, type TouchEvent, useEffect, useRef } from 'react'

interface Presses {
  /** `pressed` is the element under the mouse when the button went down. The row can have moved away from it since. */
  onClick: (event: MouseEvent, rowIndex: number, pressed: Element) => void
  onLongPress: (rowIndex: number) => void
}

/** In ms. */
const LONG_PRESS = 300
/** In px: how far the mouse can move during a click. */
const SHAKE = 4

/**
 * Distinguishes clicks from long presses on rows, which have their index in `data-index`. On touch screens the browser
 * sends mouse events after a short tap, so the tap becomes a click.
 */
export function useRowPresses({ onClick, onLongPress }: Presses) {
  const press = useRef<Press>(undefined)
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
    const pressLong = () => {
      press.current!.isLong = true
      onLongPress(indexOf(row))
    }
    // The second press of a double click is never a long press, however slowly the user releases the button.
    const timer = event.detail < 2 ? setTimeout(pressLong, LONG_PRESS) : undefined
    press.current = { row, target: event.target as Element, at: placeOf(event), timer, isLong: false }
  }
  return {
    onMouseDown: (event: MouseEvent) => {
      if (event.button === 0) start(event)
    },
    onMouseOut: (event: MouseEvent) => {
      const to = event.relatedTarget as Node | null
      if (!press.current || press.current.row.contains(to)) return
      // Pressing can close an editor or show an error above the row, which then moves away from a resting mouse. Outside of
      // the rows, the release of the button would not be noticed.
      const [x, y] = press.current.at
      if (Math.hypot(event.clientX - x, event.clientY - y) > SHAKE || !event.currentTarget.contains(to)) cancel()
    },
    onMouseUp: (event: MouseEvent) => {
      const pressed = press.current
      if (event.button !== 0 || !pressed) return
      cancel()
      if (!pressed.isLong) onClick(event, indexOf(pressed.row), pressed.target)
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

interface Press {
  row: HTMLElement
  target: Element
  at: readonly [x: number, y: number]
  timer: ReturnType<typeof setTimeout> | undefined
  isLong: boolean
}

const placeOf = (event: MouseEvent | TouchEvent) => {
  const { clientX, clientY } = 'touches' in event ? event.touches[0]! : event
  return [clientX, clientY] as const
}

/** With these keys, a click on a button in a row selects the row instead of pressing the button. */
export const extendsSelection = ({ shiftKey, ctrlKey, metaKey }: MouseEvent | TouchEvent) =>
  shiftKey || ctrlKey || metaKey

export const rowOf = (target: EventTarget) =>
  (target as Element).closest('[data-section]') ? null : (target as Element).closest<HTMLElement>('[data-index]')
export const indexOf = (row: HTMLElement) => Number(row.dataset.index)
