import { createContext } from 'react'
import { useRequired } from '../../lib/useRequired.ts'
import type { CalendarView } from './calendarAddress.ts'

/** The view of the calendar and a function to change it. */
interface CalendarState {
  view: CalendarView
  change: (changes: Partial<CalendarView>) => void
  /** Increases with each selection of a day, so that selecting the same day again scrolls back to it. */
  choices?: number
}

/** The provider stores the view: the calendar page in its address. */
export const CalendarContext = createContext<CalendarState | null>(null)

export const useCalendar = () => useRequired(CalendarContext, 'useCalendar must be used below a <CalendarContext>')
