import { useEffect, useRef } from 'react'
import { useLatest } from './useLatest.ts'

/**
 * Tells when the focus comes into an element and when it has left it. Whatever an element opens over the page, such as
 * a picker, counts as a part of it: from one to the other the focus is nowhere for a moment.
 */
export function useFocusWithin({ onEnter, onLeave }: { onEnter?: () => void; onLeave: () => void }) {
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isWithin = useRef(false)
  // A field completes its value while it is left: what is done then must see it.
  const leave = useLatest(onLeave)
  // What is taken from the page together with the focus is left, too, though no event says so.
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
