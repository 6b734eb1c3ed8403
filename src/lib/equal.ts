import { useState } from 'react'

/** Deep equality of plain data: primitives, arrays and objects of them. */
export function isEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (!one || !other || typeof one !== 'object' || typeof other !== 'object') return false
  if (Array.isArray(one) !== Array.isArray(other)) return false
  const keys = Object.keys(one) as (keyof object)[]
  if (keys.length !== Object.keys(other).length) return false
  // `every` takes ten times as long, which is visible in lists with a thousand rows.
  for (const key of keys) if (!Object.hasOwn(other, key) || !isEqual(one[key], other[key])) return false
  return true
}

/** Returns the same object until its content changes. */
export function useStable<T>(value: T): T {
  const [stable, setStable] = useState(value)
  if (isEqual(stable, value)) return stable
  setStable(value)
  return value
}
