import { useEffect, useEffectEvent, useRef } from 'react'

/**
 * Tells when the focus comes into an element and when it has left it. Whatever an element opens over the page, such as
 * a picker, counts as a part of it: from one to the other the focus is nowhere for a moment.
 */
export function useFocusWithin({ onEnter, onLeave }: { onEnter?: () => void; onLeave: () => void }) {
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isWithin = useRef(false)
  // What is taken from the page together with the focus is left, too, though no event says so.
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
