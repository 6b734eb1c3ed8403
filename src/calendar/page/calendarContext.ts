import { createContext } from 'react'
import { useRequired } from '../../lib/useRequired.ts'
import type { CalendarView } from './calendarAddress.ts'

/** The view of the calendar and a function to change it. */
interface CalendarState {
  view: CalendarView
  change: (changes: Partial<CalendarView>) => void
  /** Counts the chosen days: the user can choose the shown one again after scrolling away from it. */
  choices?: number
}

/** The provider stores the view: the calendar page in its address. */
export const CalendarContext = createContext<CalendarState | null>(null)

export const useCalendar = () => useRequired(CalendarContext, 'useCalendar must be used below a <CalendarContext>')
