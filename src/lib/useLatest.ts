import { useLayoutEffect, useRef } from 'react'

/** The value of the last render, for code that runs later: in a timer, a request, a subscription. */
export function useLatest<T>(value: T) {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}
