import { createContext, use } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { CalendarView } from './calendarAddress.ts'

/** What the calendar shows, and how it is told to show something else. */
export interface CalendarState {
  view: CalendarView
  change: (changes: Partial<CalendarView>) => void
}

/** Its owner keeps it: the page in its address. */
export const CalendarContext = createContext<CalendarState | null>(null)

export function useCalendar() {
  const calendar = use(CalendarContext)
  invariant(calendar, 'useCalendar must be used below a <CalendarContext>')
  return calendar
}
