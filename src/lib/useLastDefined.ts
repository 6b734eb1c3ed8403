import { useState } from 'react'

/** Returns the value, or the last defined one while it is undefined. */
export function useLastDefined<T>(value: T | undefined) {
  const [last, setLast] = useState(value)
  if (value !== undefined && value !== last) setLast(value)
  return value ?? last
}
