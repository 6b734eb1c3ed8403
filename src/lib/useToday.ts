import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react'

/** The local date, not the one in UTC: 2026-12-23. */
export const today = () => {
  const now = new Date()
  return new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 10)
}

/** Today's date. Updates at midnight and when a hidden tab is shown again, because browsers can stop its timers. */
export const useToday = () => useSyncExternalStore(everyDay, today)

/** Calls the listener when a new day has begun. */
export function useMidnight(listener: (yesterday: string, today: string) => void) {
  const today = useToday()
  const last = useRef(today)
  const tell = useEffectEvent(listener)
  useEffect(() => {
    if (last.current !== today) tell(last.current, today)
    last.current = today
  }, [today])
}

const MINUTE = 60_000
const thisMinute = () => Math.floor(Date.now() / MINUTE) * MINUTE

/** The start of the current minute in milliseconds. Updates every minute and when a hidden tab is shown again. */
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
