import { useEffect, useEffectEvent, useRef } from 'react'

/**
 * Reports when the focus enters and leaves an element. Popovers that the element opens count as part of it: React
 * bubbles their events to it. `onLeave` waits for a moment because between two elements nothing has the focus.
 */
export function useFocusWithin({ onEnter, onLeave }: { onEnter?: () => void; onLeave: () => void }) {
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isWithin = useRef(false)
  // Browsers fire no blur event when a focused element is removed from the page.
  const leaveWithPage = useEffectEvent(() => isWithin.current && onLeave())
  useEffect(() => () => void leaveWithPage(), [])
  return {
    onFocus: () => {
      clearTimeout(leaving.current)
      isWithin.current = true
      onEnter?.()
    },
    onBlur: () => {
      isWithin.current = false
      leaving.current = setTimeout(onLeave)
    },
  }
}
