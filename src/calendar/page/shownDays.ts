import { DateTime } from 'luxon'
import type { Arrangement } from '../../ui/scheduler/types.ts'
import type { CalendarView } from './calendarAddress.ts'

type Shown = Pick<CalendarView, 'date' | 'range' | 'groupMode'>

/** The days on screen, up to the first one that is not: all days of a week, and all weeks that a month touches. */
export function shownDays({ date, range, groupMode }: Shown, isAgendaExpanded: boolean) {
  const day = DateTime.fromISO(date)
  const period = (unit: 'day' | 'week' | 'month') => ({ from: day.startOf(unit), to: day.endOf(unit) })
  const isMonth = range === 'month' || (range === 'agenda' && isAgendaExpanded)
  const { from, to } = period(range === 'day' ? 'day' : isMonth ? 'month' : 'week')
  const hasWeeks = isMonth && groupMode === 'grouped'
  return {
    from: hasWeeks ? from.startOf('week') : from,
    to: (hasWeeks ? to.endOf('week') : to).plus({ milliseconds: 1 }),
  }
}

const spans = { day: 'day', 'week-5': 'week', 'week-7': 'week', month: 'month' } as const
const places = { grouped: '', horizontal: 'ByColumns', vertical: 'ByRows' } as const

/** How the days are laid out; an agenda has an arrangement of its own. */
export const arrangementOf = ({ range, groupMode }: Omit<Shown, 'date'>) =>
  range === 'agenda' ? undefined : (`${spans[range]}${places[groupMode]}` as Arrangement)
