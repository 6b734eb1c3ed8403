import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { SelectionFilterFooter } from '../../ui/SelectionFilterFooter.tsx'
import { AppointmentScheduler } from './AppointmentScheduler.tsx'
import { useAppointmentStateFilter } from './appointmentStates.ts'
import css from './Calendar.module.css'
import { CalendarMobileToolbar } from './CalendarMobileToolbar.tsx'
import { CalendarToolbar } from './CalendarToolbar.tsx'
import { CalendarUserSidebar } from './CalendarUserSidebar.tsx'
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
    <div className={css.calendar}>
      {isWide && <CalendarUserSidebar />}
      <div className={css.main}>
        <CalendarToolbar isAgendaExpanded={isAgendaExpanded} />
        {!view.userIds.length && <p className={css.alert}>{t('CALENDAR.NO_USERS_SELECTED_ALERT')}</p>}
        <AppointmentScheduler isAgendaExpanded={isAgendaExpanded} onExpandAgenda={setIsAgendaExpanded} />
      </div>
      {isWide ? <AppointmentStateFilterFooter /> : <CalendarMobileToolbar onCreate={create} />}
    </div>
  )
}

function AppointmentStateFilterFooter() {
  const t = useT()
  return <SelectionFilterFooter title={t('COMMON.APPOINTMENTTYPES')} {...useAppointmentStateFilter()} />
}
