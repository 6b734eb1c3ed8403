import { useCallback, useEffect, useRef } from 'react'

/** Whether the component is still mounted, for code that continues after an `await`. */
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
