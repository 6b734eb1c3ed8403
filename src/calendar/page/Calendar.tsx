import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { PeopleSidebar } from '../../pickers/people/PeopleSidebar.tsx'
import { PeopleToolbar } from '../../pickers/people/PeopleToolbar.tsx'
import { SelectionFilterFooter } from '../../ui/SelectionFilterFooter.tsx'
import { AppointmentScheduler } from './AppointmentScheduler.tsx'
import { useAppointmentStateFilter } from './appointmentStates.ts'
import css from './Calendar.module.css'
import { CalendarPeople } from './CalendarPeople.tsx'
import { CalendarToolbar } from './CalendarToolbar.tsx'
import { useCalendar } from './calendarContext.ts'
import { useNewAppointment } from './useNewAppointment.ts'

/** Appointments on days, and around them what is shown of whom. */
export function Calendar() {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const { view } = useCalendar()
  const [isAgendaExpanded, setIsAgendaExpanded] = useState(false)
  const create = useNewAppointment(view.userIds)
  return (
    <CalendarPeople>
      <div className={css.calendar}>
        {isWide && <PeopleSidebar />}
        <div className={css.main}>
          <CalendarToolbar isAgendaExpanded={isAgendaExpanded} />
          {!view.userIds.length && <p className={css.alert}>{t('CALENDAR.NO_USERS_SELECTED_ALERT')}</p>}
          <AppointmentScheduler isAgendaExpanded={isAgendaExpanded} onExpandAgenda={setIsAgendaExpanded} />
        </div>
        {isWide ? (
          <AppointmentStateFilterFooter />
        ) : (
          <PeopleToolbar createLabel={t('CALENDER.CREATE.APPOINTMENT')} onCreate={create} />
        )}
      </div>
    </CalendarPeople>
  )
}

function AppointmentStateFilterFooter() {
  const t = useT()
  return <SelectionFilterFooter title={t('COMMON.APPOINTMENTTYPES')} {...useAppointmentStateFilter()} />
}
