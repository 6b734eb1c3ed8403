import { useRef } from 'react'

/**
 * Tells when the focus comes into an element and when it has left it. Whatever an element opens over the page, such as
 * a picker, counts as a part of it: from one to the other the focus is nowhere for a moment.
 */
export function useFocusWithin({ onEnter, onLeave }: { onEnter?: () => void; onLeave: () => void }) {
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  return {
    onFocus: () => {
      clearTimeout(leaving.current)
      onEnter?.()
    },
    onBlur: () => {
      leaving.current = setTimeout(onLeave)
    },
  }
}
