const running = new Set<Promise<unknown>>()

/** The longest time that a save waits, in milliseconds. */
const PATIENCE = 3000

/** The answer to a choice that cannot be made. The user has typed a name that does not exist. */
export const NOTHING_FOUND = Symbol('nothing found')

/** Lets the next save wait for an answer that fills in a field, for example the city of a typed postal code. */
export function delaySaveFor(answer: Promise<unknown>) {
  running.add(answer)
  const forget = () => running.delete(answer)
  answer.then(forget, forget)
}

/**
 * Resolves when the fields are filled in, or after a few seconds: a slow answer must not prevent the save. Returns false if
 * a typed choice was not found.
 */
export async function lookUpsArrived() {
  if (!running.size) return true
  const patience = new Promise<undefined>((giveUp) => setTimeout(giveUp, PATIENCE))
  const answers = await Promise.race([Promise.allSettled(running), patience])
  return !answers?.some((answer) => answer.status === 'fulfilled' && answer.value === NOTHING_FOUND)
}
