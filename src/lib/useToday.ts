import { useSyncExternalStore } from 'react'

/** Of this place, not of Greenwich: 2026-12-23. */
const today = () => {
  const now = new Date()
  return new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 10)
}

/** Today's date; right again at midnight, and when a sleeping tab wakes. */
export const useToday = () => useSyncExternalStore(everyDay, today)

function everyDay(listener: () => void) {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    const midnight = new Date().setHours(24, 0, 0, 0)
    timer = setTimeout(() => {
      listener()
      wait()
    }, midnight - Date.now())
  }
  wait()
  document.addEventListener('visibilitychange', listener)
  return () => {
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', listener)
  }
}
