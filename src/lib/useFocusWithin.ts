import { useEffect, useRef } from 'react'
import { useLatest } from './useLatest.ts'

/**
 * Reports when the focus enters and leaves an element. Popovers that the element opens count as part of it: React
 * bubbles their events to it. `onLeave` waits for a moment because between two elements nothing has the focus.
 */
export function useFocusWithin({ onEnter, onLeave }: { onEnter?: () => void; onLeave: () => void }) {
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isWithin = useRef(false)
  // A field completes its value on blur, so `onLeave` must be the function of the render after that.
  const leave = useLatest(onLeave)
  // Browsers fire no blur event when a focused element is removed from the page.
  useEffect(
    () => () => {
      if (isWithin.current) leave.current()
    },
    [leave],
  )
  return {
    onFocus: () => {
      clearTimeout(leaving.current)
      isWithin.current = true
      onEnter?.()
    },
    onBlur: () => {
      isWithin.current = false
      leaving.current = setTimeout(() => leave.current())
    },
  }
}
