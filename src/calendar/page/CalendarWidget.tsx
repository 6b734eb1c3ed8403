import { type CSSProperties, type ReactNode, useMemo, useRef, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useAppointmentsToday } from '../../data/appointmentsToday.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useToday } from '../../lib/useToday.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { useResizeObserver } from '../../ui/look/useResizeObserver.ts'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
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
  const today = useAppointmentsToday(state.collapsed ? me : undefined)
  // Loads after the rest of the page. The space is already reserved.
  const isTimeForDays = useSpareMoment()
  const [date, setDate] = useState<string>()
  const create = useNewAppointment(userIds, date)
  const [isExpanded, setIsExpanded] = useState(false)
  // On larger screens, the user arranges the height.
  const isPhone = !useIsScreenFrom('sm')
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
      <KeptHeight isKept={isPhone && !date && !isExpanded}>
        {isTimeForDays ? <OwnAgenda {...{ userIds, date, setDate, isExpanded, setIsExpanded }} /> : <ComingLines />}
      </KeptHeight>
    </WidgetCard>
  )
}

const STORAGE_KEY = 'home.calendarHeight'

/** Until today's appointments have loaded, the card is as high as last time, so that the content below does not jump. */
function KeptHeight({ isKept, children }: { isKept: boolean; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const [height] = useState(() => Number(localStorage.getItem(STORAGE_KEY)) || undefined)
  useResizeObserver(box, ({ contentRect }) => {
    if (isKept) localStorage.setItem(STORAGE_KEY, String(Math.round(contentRect.height)))
  })
  return (
    <div ref={box} className={css.agenda} style={{ '--lastHeight': height && `${height}px` } as CSSProperties}>
      {children}
    </div>
  )
}

interface AgendaProps extends Pick<CalendarView, 'userIds'> {
  /** Undefined until the user selects a day. */
  date: string | undefined
  setDate: (date: string | undefined) => void
  isExpanded: boolean
  setIsExpanded: (isExpanded: boolean) => void
}

function OwnAgenda({ userIds, date, setDate, isExpanded, setIsExpanded }: AgendaProps) {
  const today = useToday()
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
    [userIds, date, setDate, today, appointmentStates],
  )
  return (
    <CalendarContext value={calendar}>
      <AppointmentScheduler isAgendaExpanded={isExpanded} onExpandAgenda={setIsExpanded} />
    </CalendarContext>
  )
}
