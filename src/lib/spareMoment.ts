/**
 * Runs an action when the browser is idle, at the earliest after `headStart` ms. Returns a function that cancels it.
 */
export function inSpareMoment(action: () => void, headStart = 0) {
  let isOff = false
  // Safari has no `requestIdleCallback`.
  const whenIdle = globalThis.requestIdleCallback ?? setTimeout
  const timer = setTimeout(() => whenIdle(() => isOff || action()), headStart)
  return () => {
    isOff = true
    clearTimeout(timer)
  }
}
