import { useState } from 'react'

/** The value, or while there is none the last that there was. */
export function useLastDefined<T>(value: T | undefined) {
  const [last, setLast] = useState(value)
  if (value !== undefined && value !== last) setLast(value)
  return value ?? last
}
