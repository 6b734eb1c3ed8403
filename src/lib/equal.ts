import { useState } from 'react'

/** Deep equality of plain data: primitives, arrays and objects of them. */
export function isEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (!one || !other || typeof one !== 'object' || typeof other !== 'object') return false
  if (Array.isArray(one) !== Array.isArray(other)) return false
  const keys = Object.keys(one)
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && isEqual(one[key as keyof object], other[key as keyof object]))
  )
}

/** Returns the same object until its content changes. */
export function useStable<T>(value: T): T {
  const [stable, setStable] = useState(value)
  if (isEqual(stable, value)) return stable
  setStable(value)
  return value
}
