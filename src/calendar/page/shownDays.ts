import { DateTime } from 'luxon'
import type { Arrangement } from '../../ui/scheduler/types.ts'
import type { CalendarView } from './calendarAddress.ts'

type Shown = Pick<CalendarView, 'date' | 'range' | 'groupMode'>

const units = { day: 'day', 'week-5': 'week', 'week-7': 'week', month: 'month' } as const

/** The period that the arrow buttons move by. */
export const unitOf = (range: CalendarView['range'], isAgendaExpanded: boolean) =>
  range === 'agenda' ? (isAgendaExpanded ? 'month' : 'week') : units[range]

/**
 * The visible period, `to` exclusive. A month that is drawn as weeks also includes the rest of its first and last week.
 */
export function shownDays({ date, range, groupMode }: Shown, isAgendaExpanded: boolean) {
  const day = DateTime.fromISO(date)
  const unit = unitOf(range, isAgendaExpanded)
  const [from, to] = [day.startOf(unit), day.endOf(unit)]
  const hasWeeks = unit === 'month' && groupMode === 'grouped'
  return {
    from: hasWeeks ? from.startOf('week') : from,
    to: (hasWeeks ? to.endOf('week') : to).plus({ milliseconds: 1 }),
  }
}

const places = { grouped: '', horizontal: 'ByColumns', vertical: 'ByRows' } as const

/** The layout for the scheduler; undefined for an agenda, which has its own component. */
export const arrangementOf = ({ range, groupMode }: Omit<Shown, 'date'>) =>
  range === 'agenda' ? undefined : (`${units[range]}${places[groupMode]}` as Arrangement)

/** The day that the user has selected, if the calendar shows the appointments of a single one. */
export const selectedDay = ({ range, date }: Omit<Shown, 'groupMode'>) =>
  range === 'agenda' || range === 'day' ? date : undefined
