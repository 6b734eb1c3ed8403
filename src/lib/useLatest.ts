import { useLayoutEffect, useRef } from 'react'

/** A ref to the value of the last render, for code that runs later: timers, requests, subscriptions. */
export function useLatest<T>(value: T) {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}
