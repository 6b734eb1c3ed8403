import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useWorkDayHours } from '../../core/settings/workDayHours.ts'
import { usePermissions } from '../../data/permissions.ts'
import { Scheduler } from '../../ui/scheduler/Scheduler.tsx'
import type { DrawnPeriod } from '../../ui/scheduler/types.ts'
import text from '../../ui/text.module.css'
import { useOpenForm } from '../../ui/useOpenForm.tsx'
import { attendeeOfUser } from '../appointment/attendees.ts'
import { useAppointments, useMoveAppointment } from '../data/appointments.ts'
import { getInclusiveEndDate } from '../data/periods.ts'
import { Agenda } from './Agenda.tsx'
import { byTime, type ShownAppointment, toShownAppointment } from './appointmentCards.ts'
import { CalendarUserAvatar } from './CalendarUserAvatar.tsx'
import { useCalendar } from './calendarContext.ts'
import { useMoreAppointments } from './MoreAppointments.tsx'
import { periodOfDrawn } from './newAppointment.ts'
import { arrangementOf, shownDays } from './shownDays.ts'
import { useShownPeople } from './shownPeople.ts'
import { useTile } from './useTile.tsx'

interface Props {
  isAgendaExpanded: boolean
  onExpandAgenda: (isExpanded: boolean) => void
}

/** The appointments of the shown people on the shown days. */
export function AppointmentScheduler({ isAgendaExpanded, onExpandAgenda }: Props) {
  const { view } = useCalendar()
  const { date, range, groupMode, userIds, focusedUserIds, appointmentStates } = view
  const days = useMemo(
    () => shownDays({ date, range, groupMode }, isAgendaExpanded),
    [date, range, groupMode, isAgendaExpanded],
  )
  const people = useShownPeople(focusedUserIds.length ? focusedUserIds : userIds)
  const { appointments } = useAppointments({
    userIds: people.map(({ id }) => id),
    ...days,
    stateIds: appointmentStates,
  })
  const { permissions } = usePermissions()
  const canMove = useSetting(SettingsCatalogue.calendarDragAndDropAppointments()).value
  const shown = useMemo(
    () =>
      appointments
        .map((card) => toShownAppointment(card, canMove && permissions.appointment.canEdit(card)))
        .sort(byTime),
    [appointments, canMove, permissions],
  )
  const move = useMoveAppointment()
  const { workDayStart, workDayEnd } = useWorkDayHours()
  const openForm = useOpenForm()
  const open = ({ appointment }: ShownAppointment) => openForm({ entity: 'appointment', id: appointment.id })
  const { openMore, popover } = useMoreAppointments({ onOpen: open })
  const arrangement = arrangementOf(view)
  const renderEvent = useTile(arrangement ?? 'agenda')

  const workDay = { start: workDayStart, end: workDayEnd }
  const create = (drawn: DrawnPeriod) => {
    const { start, end, isWholeDay } = periodOfDrawn(drawn, arrangement!, workDay)
    const attendees = people.filter(({ id }) => !drawn.personId || drawn.personId === String(id))
    openForm({
      entity: 'appointment',
      presets: {
        appointmentAttendeeList: attendees.map(({ user }) => attendeeOfUser(user)),
        startDate: start.toISO(),
        endDate: end.toISO(),
        isWholeDay,
      },
    })
  }

  if (!arrangement)
    return (
      <Agenda
        {...days}
        freeDays={[]}
        appointments={shown}
        onOpen={open}
        isExpanded={isAgendaExpanded}
        onExpand={onExpandAgenda}
      />
    )
  return (
    <>
      <Scheduler
        arrangement={arrangement}
        {...days}
        hidesWeekend={range === 'week-5'}
        workDay={workDay}
        events={shown}
        renderEvent={renderEvent}
        people={people.map(({ id }) => ({ id: String(id) }))}
        renderPerson={(id) => {
          const person = people.find((one) => String(one.id) === id)
          return (
            <>
              <CalendarUserAvatar userId={id} isResource={person?.isResource} size="m" />
              {groupMode === 'horizontal' && <span className={text.ellipsis}>{person?.label}</span>}
            </>
          )
        }}
        onMove={({ appointment, isWholeDay }, { start, end }) =>
          move(appointment, { start, end: getInclusiveEndDate(isWholeDay, end) })
        }
        onOpen={open}
        onOpenMore={openMore}
        onDraw={permissions.appointment.canAdd() ? create : undefined}
      />
      {popover}
    </>
  )
}
