import { useRef } from 'react'

/** Ignores calls while the last one is still running, so that a double click does not create two records. */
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
