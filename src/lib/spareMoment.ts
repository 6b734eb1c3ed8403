/** Does something when the browser has nothing more urgent to do, after a head start in ms. The answer calls it off. */
export function inSpareMoment(action: () => void, headStart = 0) {
  let isOff = false
  // Not every phone can tell.
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  const timer = setTimeout(() => whenIdle(() => isOff || action()), headStart)
  return () => {
    isOff = true
    clearTimeout(timer)
  }
}
