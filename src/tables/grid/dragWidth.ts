import type { MouseEvent, TouchEvent } from 'react'
import type { GridColumn } from '../columns.ts'

const MIN_COLUMN_WIDTH = 50

/** Follows the pointer from a press to its release and reports the new column width. */
export function dragWidth(
  press: MouseEvent | TouchEvent,
  { width, minWidth = Math.min(width, MIN_COLUMN_WIDTH), maxWidth = Number.POSITIVE_INFINITY }: GridColumn,
  onChange: (width: number, isDone: boolean) => void,
) {
  const place = (event: object) =>
    ('touches' in event ? ((event as TouchEvent).touches[0]?.clientX ?? 0) : (event as MouseEvent).clientX) as number
  const start = place(press)
  let last = width
  const stop = new AbortController()
  const follow = (event: Event) => {
    if (event.cancelable) event.preventDefault()
    last = Math.round(Math.min(maxWidth, Math.max(minWidth, width + place(event) - start)))
    onChange(last, false)
  }
  const end = () => {
    stop.abort()
    onChange(last, true)
  }
  const options = { signal: stop.signal, passive: false }
  for (const move of ['mousemove', 'touchmove']) document.addEventListener(move, follow, options)
  for (const letGo of ['mouseup', 'touchend', 'touchcancel']) document.addEventListener(letGo, end, options)
  onChange(width, false)
}
