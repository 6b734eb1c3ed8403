/** Throws if the condition is false. Use it only where that would be a programming error, never to check input. */
export function invariant(condition: unknown, message?: string | (() => string)): asserts condition {
  if (condition) return
  const text = typeof message === 'function' ? message() : message
  throw new Error(text ? `InvariantError: ${text}` : 'InvariantError')
}

/** Logs a problem that the user cannot solve and that does not stop the screen. */
export const reportProblem = (message: string) => console.error(message)
