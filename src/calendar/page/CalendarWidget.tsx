import { type CSSProperties, type ReactNode, useMemo, useRef, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useAppointmentsToday } from '../../data/appointmentsToday.ts'
import { useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { useResizeObserver } from '../../ui/look/useResizeObserver.ts'
import { useSpareMoment } from '../../ui/waiting/lazy.tsx'
import { WidgetCard, type WidgetState } from '../../widgets/WidgetCard.tsx'
import { AppointmentScheduler } from './AppointmentScheduler.tsx'
import css from './CalendarWidget.module.css'
import { type CalendarView, useLastView } from './calendarAddress.ts'
import { CalendarContext } from './calendarContext.ts'
import { useNewAppointment } from './useNewAppointment.ts'

/** The user's own appointments by day. If collapsed, their number today. */
export function CalendarWidget(state: WidgetState) {
  const t = useT()
  const me = useUser()?.benutzerCode
  const userIds = useMemo(() => (me ? [me] : []), [me])
  const create = useNewAppointment(userIds)
  const today = useAppointmentsToday(me, !state.collapsed)
  // Loads after the rest of the page. The space is already reserved.
  const isTimeForDays = useSpareMoment()
  return (
    <WidgetCard
      title={t('CALENDAR.VIEWS.MY_APPOINTMENTS')}
      href="/more/calendar"
      count={today.total}
      pending={state.collapsed && today.pending}
      failed={state.collapsed && today.failed}
      actions={
        create && (
          <IconButtonWithTooltip
            quiet
            icon={<AddIcon size={20} />}
            tooltip={t('CALENDER.CREATE.APPOINTMENT')}
            onClick={create}
          />
        )
      }
      {...state}
    >
      <KeptHeight>{isTimeForDays && <OwnAgenda userIds={userIds} />}</KeptHeight>
    </WidgetCard>
  )
}

const STORAGE_KEY = 'home.calendarHeight'

/** Until the day has loaded, the card is as high as on the last visit, so that the content below does not jump. */
function KeptHeight({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const [height] = useState(() => Number(localStorage.getItem(STORAGE_KEY)) || undefined)
  useResizeObserver(box, ({ contentRect }) => localStorage.setItem(STORAGE_KEY, String(Math.round(contentRect.height))))
  return (
    <div ref={box} className={css.agenda} style={{ '--lastHeight': height && `${height}px` } as CSSProperties}>
      {children}
    </div>
  )
}

function OwnAgenda({ userIds }: Pick<CalendarView, 'userIds'>) {
  const today = useToday()
  const [date, setDate] = useState<string>()
  const [isExpanded, setIsExpanded] = useState(false)
  const appointmentStates = useLastView().last.value?.appointmentStates
  const calendar = useMemo(
    () => ({
      view: {
        userIds,
        focusedUserIds: [],
        date: date ?? today,
        range: 'agenda' as const,
        groupMode: 'grouped' as const,
        appointmentStates: appointmentStates ?? [],
      },
      change: (changes: Partial<CalendarView>) => setDate(changes.date),
    }),
    [userIds, date, today, appointmentStates],
  )
  return (
    <CalendarContext value={calendar}>
      <AppointmentScheduler isAgendaExpanded={isExpanded} onExpandAgenda={setIsExpanded} />
    </CalendarContext>
  )
}
