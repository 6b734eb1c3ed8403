/** Throws when something that must hold does not: a programming error, never bad input. */
export function invariant(condition: unknown, message: string): asserts condition {
  if (condition) return
  const error = new Error(message)
  error.name = 'InvariantError'
  throw error
}
