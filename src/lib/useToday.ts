import { useSyncExternalStore } from 'react'

/** Of this place, not of Greenwich: 2026-12-23. */
const today = () => {
  const now = new Date()
  return new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 10)
}

/** Today's date; right again at midnight, and when a sleeping tab wakes. */
export const useToday = () => useSyncExternalStore(everyDay, today)

const MINUTE = 60_000
const thisMinute = () => Math.floor(Date.now() / MINUTE) * MINUTE

/** When the current minute began, in milliseconds; right again with the next one, and when a sleeping tab wakes. */
export const useMinute = () => useSyncExternalStore(everyMinute, thisMinute)

const everyDay = whenever(() => new Date().setHours(24, 0, 0, 0))
const everyMinute = whenever(() => thisMinute() + MINUTE)

function whenever(next: () => number) {
  return (listener: () => void) => {
    let timer: ReturnType<typeof setTimeout>
    const wait = () => {
      timer = setTimeout(() => {
        listener()
        wait()
      }, next() - Date.now())
    }
    wait()
    document.addEventListener('visibilitychange', listener)
    return () => {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', listener)
    }
  }
}
