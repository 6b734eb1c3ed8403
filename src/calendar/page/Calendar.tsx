/*
 * Puts the calendar together: the toolbar, the filter for kinds of appointments and the button for
 * a new one go into the frame around the scheduler.
 */
import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { PeopleFrame } from '../../pickers/people/PeopleFrame.tsx'
import { SelectionFilterFooter } from '../../ui/lists/SelectionFilterFooter.tsx'
import { AppointmentScheduler } from './AppointmentScheduler.tsx'
import { useAppointmentStateFilter } from './appointmentStates.ts'
import { CalendarPeople } from './CalendarPeople.tsx'
import { CalendarToolbar } from './CalendarToolbar.tsx'
import { useCalendar } from './calendarContext.ts'
import { useNewAppointment } from './useNewAppointment.ts'

/** The calendar with its toolbar and the selection of users. */
export function Calendar() {
  const t = useT()
  // Shared by the toolbar and the scheduler, which have no other connection. The scheduler changes
  // it when the strip of the agenda is expanded, and the toolbar follows.
  const [isAgendaExpanded, setIsAgendaExpanded] = useState(false)
  // A new appointment gets the whole selection of users, even while the scheduler is narrowed to
  // focused ones.
  return (
    <CalendarPeople>
      <PeopleFrame
        head={<CalendarToolbar isAgendaExpanded={isAgendaExpanded} />}
        footer={<AppointmentStateFilterFooter />}
        createLabel={t('CALENDER.CREATE.APPOINTMENT')}
        onCreate={useNewAppointment(useCalendar().view.userIds)}
      >
        <AppointmentScheduler isAgendaExpanded={isAgendaExpanded} onExpandAgenda={setIsAgendaExpanded} />
      </PeopleFrame>
    </CalendarPeople>
  )
}

/**
 * Uses the same hook as the filter in the menu for phones, so the footer needs no props from the
 * calendar.
 */
function AppointmentStateFilterFooter() {
  const t = useT()
  return <SelectionFilterFooter title={t('COMMON.APPOINTMENTTYPES')} {...useAppointmentStateFilter()} />
}
