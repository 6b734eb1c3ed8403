import { DateTime } from 'luxon'
import { PeriodSwitcher } from '../../ui/fields/PeriodSwitcher.tsx'
import { useCalendar } from './calendarContext.ts'
import { unitOf } from './shownDays.ts'

interface Props {
  isAgendaExpanded: boolean
  only?: 'steps' | 'title'
}

/** Shows and changes the period of the calendar. */
export function CalendarPeriod({ isAgendaExpanded, only }: Props) {
  const { view, change } = useCalendar()
  return (
    <PeriodSwitcher
      only={only}
      hasDay={view.range === 'agenda'}
      isScrolled={view.range === 'month' && view.groupMode !== 'grouped'}
      initialTime={DateTime.fromISO(view.date)}
      timeUnit={unitOf(view.range, isAgendaExpanded)}
      // Without a chosen day, the period starts with its first one.
      onChange={(start, _end, day = start) => change({ date: day.toISODate()! })}
    />
  )
}
