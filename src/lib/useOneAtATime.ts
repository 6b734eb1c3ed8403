import { useRef } from 'react'

/** Work that does not begin anew while it runs: the second half of a double click makes no second record and opens no second form. */
export function useOneAtATime<Given extends unknown[]>(work: (...given: Given) => Promise<unknown>) {
  const isRunning = useRef(false)
  return async (...given: Given) => {
    if (isRunning.current) return
    isRunning.current = true
    await work(...given).finally(() => {
      isRunning.current = false
    })
  }
}
