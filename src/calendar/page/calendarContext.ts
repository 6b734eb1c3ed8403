import { createContext } from 'react'
import { useRequired } from '../../lib/useRequired.ts'
import type { CalendarView } from './calendarAddress.ts'

/** What the calendar shows, and how it is told to show something else. */
interface CalendarState {
  view: CalendarView
  change: (changes: Partial<CalendarView>) => void
}

/** Its owner keeps it: the page in its address. */
export const CalendarContext = createContext<CalendarState | null>(null)

export const useCalendar = () => useRequired(CalendarContext, 'useCalendar must be used below a <CalendarContext>')
