/*
 * Loads the appointments of the shown users and draws them either in a scheduler or, if the view
 * has no arrangement, as an agenda. The view determines the period and the users, the loaded cards
 * become shown appointments with the right to move them, and both displays get the same sorted
 * list. Moving saves through the data hook, while opening, hovering and drawing go to the layers,
 * which are rendered last. Ends are exclusive in the scheduler and inclusive for saving, so they
 * are converted on the way out.
 */
import { useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useWorkDayHours } from '../../core/settings/workDayHours.ts'
import { usePermissions } from '../../data/permissions.ts'
import { usePublicHolidays } from '../../data/publicHolidays.ts'
import { rememberEach } from '../../lib/remember.ts'
import { type ShownPerson, useShownPeople } from '../../pickers/people/shownPeople.ts'
import { attendeeOfUser } from '../../records/attendees.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import text from '../../ui/look/text.module.css'
import { byTime } from '../../ui/scheduler/days.ts'
import { Scheduler } from '../../ui/scheduler/Scheduler.tsx'
import type { DrawnPeriod } from '../../ui/scheduler/types.ts'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import { useAppointments, useMoveAppointment } from '../data/appointments.ts'
import { getInclusiveEndDate } from '../data/periods.ts'
import { Agenda } from './Agenda.tsx'
import css from './AppointmentScheduler.module.css'
import { toShownAppointment } from './appointmentCards.ts'
import { CalendarUserAvatar } from './CalendarUserAvatar.tsx'
import { useCalendar } from './calendarContext.ts'
import { useColorsByUser } from './calendarSettings.ts'
import { periodOfDrawn } from './newAppointment.ts'
import { arrangementOf, shownDays } from './shownDays.ts'
import { useAppointmentLayers } from './useAppointmentLayers.tsx'
import { useTile } from './useTile.tsx'

interface Props {
  /**
   * Held by the parent, because the toolbar needs it as well.
   */
  isAgendaExpanded: boolean
  onExpandAgenda: (isExpanded: boolean) => void
}

/** The appointments of the selected users in the selected period. */
export function AppointmentScheduler({ isAgendaExpanded, onExpandAgenda }: Props) {
  const { view, choices } = useCalendar()
  const { date, range, groupMode, userIds, focusedUserIds, appointmentStates } = view
  // Keeps the same start and end objects between renders. The appointments are filtered by period
  // in a memo that compares these by identity, so new objects would repeat that work on each
  // render.
  const days = useMemo(
    () => shownDays({ date, range, groupMode }, isAgendaExpanded),
    [date, range, groupMode, isAgendaExpanded],
  )
  const freeDays = usePublicHolidays(days)
  // Focused users take the place of the selection: with 3, 5 and 8 selected and 5 focused, only
  // the calendar of 5 is loaded. Without a focus, the whole selection is shown.
  const shownIds = focusedUserIds.length ? focusedUserIds : userIds
  const people = useShownPeople(shownIds)
  const { appointments, pending, failed, refetch } = useAppointments({
    userIds: shownIds,
    ...days,
    stateIds: appointmentStates,
  })
  const { permissions } = usePermissions()
  const canMove = useSetting(SettingsCatalogue.calendarDragAndDropAppointments()).value
  // Most appointments are the same after a change. The same object is not drawn again.
  const [toShown] = useState(() => rememberEach(toShownAppointment))
  // A card can be moved only if the setting allows it and the user may edit this appointment.
  // Sorting changes an array in place, which is fine here because filter and map have already made
  // a new one.
  const shown = useMemo(
    () =>
      appointments
        // The previous appointments stay until the server answers. Hide those of other users.
        .filter(({ userId }) => shownIds.includes(userId))
        .map((card) => toShown(card, canMove && permissions.appointment.canEdit(card)))
        .sort(byTime),
    [appointments, shownIds, canMove, permissions, toShown],
  )
  const move = useMoveAppointment()
  const { workDayStart, workDayEnd } = useWorkDayHours()
  const workDay = { start: workDayStart, end: workDayEnd }
  const { layers, open, openMore, create, hover } = useAppointmentLayers()
  // Without an arrangement the agenda is drawn instead of the scheduler.
  const arrangement = arrangementOf(view)
  // Hooks must run on every render, so this one gets a fallback even when the agenda is shown,
  // which makes its own tiles.
  const renderEvent = useTile(arrangement ?? 'agenda')

  // Opens a new appointment for a drawn period. Also used to create one for a whole day from the
  // list of further appointments.
  const draw = (drawn: DrawnPeriod) => {
    // The arrangement is certain here, because only the scheduler calls this and it is not
    // rendered without one.
    const { start, end, isWholeDay } = periodOfDrawn(drawn, arrangement!, workDay)
    // A period drawn in the column of a person invites just that person. Without a person,
    // everyone shown becomes an attendee. The scheduler knows people by text, so the number is
    // converted to compare them.
    const attendees = people.filter(({ id }) => !drawn.personId || drawn.personId === String(id))
    create({
      appointmentAttendeeList: attendees.map(({ user }) => attendeeOfUser(user)),
      startDate: start.toISO(),
      endDate: end.toISO(),
      isWholeDay,
    })
  }

  // A whole day on 12 March comes back from a move with its end at 13 March 00:00 and is saved
  // with 12 March 23:59:59.999. Other ends are passed on as they are. The waiting state is set
  // only while nothing can be shown, so earlier appointments stay visible during a reload.
  return (
    <div className={css.appointments} data-coming={(pending && !shown.length) || undefined}>
      {pending && <LoadingLine className={css.loading} />}
      {failed && <FailedAlert onTryAgain={refetch} />}
      {arrangement ? (
        <Scheduler
          arrangement={arrangement}
          {...days}
          shownDay={date}
          choices={choices}
          hidesWeekend={range === 'week-5'}
          freeDays={freeDays}
          workDay={workDay}
          events={shown}
          renderEvent={renderEvent}
          people={people.map(({ id }) => ({ id: String(id) }))}
          renderPerson={(id) => {
            // May find nobody, in which case the column gets no heading.
            const person = people.find((one) => String(one.id) === id)
            return person && <PersonHead person={person} isNamed={groupMode === 'horizontal'} />
          }}
          onMove={({ appointment, isWholeDay }, { start, end }) =>
            move(appointment, { start, end: getInclusiveEndDate(isWholeDay, end) })
          }
          onOpen={open}
          onOpenMore={(appointments, anchor, day) =>
            openMore({
              appointments,
              anchor,
              day,
              onCreate:
                day && permissions.appointment.canAdd()
                  ? () => draw({ start: day, end: day.plus({ days: 1 }), isOnDays: true })
                  : undefined,
            })
          }
          onHover={hover}
          onDraw={permissions.appointment.canAdd() ? draw : undefined}
        />
      ) : (
        <Agenda
          {...days}
          freeDays={freeDays}
          appointments={shown}
          onOpen={open}
          isComing={pending}
          isComplete={!pending && !failed}
          isExpanded={isAgendaExpanded}
          onExpand={onExpandAgenda}
        />
      )}
      {layers}
    </div>
  )
}

/** The heading of a column has room for the name. */
function PersonHead({ person: { id, label, isResource }, isNamed }: { person: ShownPerson; isNamed: boolean }) {
  // Has to be read before the early return, because hooks must run in the same order each time,
  // even though the named heading does not use it.
  const isByUser = useColorsByUser()
  if (!isNamed)
    return (
      <Tooltip title={label}>
        <span>
          <CalendarUserAvatar userId={id} isResource={isResource} withBorder={isByUser} />
        </span>
      </Tooltip>
    )
  // The name can be cut off in a narrow column, so the tooltip repeats it in full.
  return (
    <>
      <CalendarUserAvatar userId={id} isResource={isResource} size="m" />
      <Tooltip title={label}>
        <span className={text.ellipsis}>{label}</span>
      </Tooltip>
    </>
  )
}
