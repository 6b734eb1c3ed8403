import { type Context, use } from 'react'
import { invariant } from './invariant.ts'

/** Reads a context and throws with the message when its provider is missing. */
export function useRequired<T>(context: Context<T>, message: string): NonNullable<T> {
  const value = use(context)
  invariant(value, message)
  return value
}
