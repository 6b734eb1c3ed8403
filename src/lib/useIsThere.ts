import { useCallback, useEffect, useRef } from 'react'

/** For code that goes on after a wait: whether the component is still there to go on for. */
export function useIsThere() {
  const isThere = useRef(true)
  useEffect(() => {
    isThere.current = true
    return () => {
      isThere.current = false
    }
  }, [])
  return useCallback(() => isThere.current, [])
}
