const running = new Set<Promise<unknown>>()

/** The longest time that a save waits, in milliseconds. */
const PATIENCE = 3000

/** Lets the next save wait for an answer that fills in a field, for example the city of a typed postal code. */
export function delaySaveFor(answer: Promise<unknown>) {
  running.add(answer)
  const forget = () => running.delete(answer)
  answer.then(forget, forget)
}

/** Resolves when the fields are filled in, or after a few seconds: a slow answer must not prevent the save. */
export async function lookUpsArrived() {
  if (running.size)
    await Promise.race([Promise.allSettled(running), new Promise((giveUp) => setTimeout(giveUp, PATIENCE))])
}
