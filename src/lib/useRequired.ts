import { type Context, use } from 'react'
import { invariant } from './invariant.ts'

/** What a provider above gives. Without one the screen is put together wrongly, and the message says how. */
export function useRequired<T>(context: Context<T>, message: string): NonNullable<T> {
  const value = use(context)
  invariant(value, message)
  return value
}
