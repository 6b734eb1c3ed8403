/** Throws when something that must hold does not: a programming error, never bad input. */
export function invariant(condition: unknown, message?: string | (() => string)): asserts condition {
  if (condition) return
  const text = typeof message === 'function' ? message() : message
  throw new Error(text ? `InvariantError: ${text}` : 'InvariantError')
}

/** Something is wrong that the user can do nothing about, and the screen can go on without. */
export const reportProblem = (message: string) => console.error(message)
