/*
 * Lists the appointments of the selected day below a strip of day buttons. The appointments are
 * sorted into the days of the period once, and both the labels in the strip and the list below
 * read from that result. The selected day is not held here: a click writes it to the shared
 * calendar view, and the list follows from there. The list also places the current time among the
 * appointments of today.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { DateTime } from 'luxon'
import { Fragment, useMemo } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useMinute, useToday } from '../../lib/useToday.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import css from './Agenda.module.css'
import type { ShownAppointment } from './appointmentCards.ts'
import { useCalendar } from './calendarContext.ts'
import { useColorOf, useTile } from './useTile.tsx'

interface Props {
  from: DateTime
  /**
   * Exclusive: from 2 March to 9 March gives seven days, 2 to 8 March.
   */
  to: DateTime
  /** Holidays: 2026-12-25. */
  freeDays: readonly string[]
  /**
   * Must be in the order of their start. Filtering by day keeps that order, and the list relies on
   * it to place the current time.
   */
  appointments: readonly ShownAppointment[]
  onOpen: (shown: ShownAppointment) => void
  /** The appointments are loading. */
  isComing: boolean
  /** Whether all appointments have loaded. */
  isComplete: boolean
  /** The strip shows a month instead of a week. */
  isExpanded: boolean
  /**
   * The parent holds the state, because a longer strip also needs the appointments of a longer
   * period.
   */
  onExpand: (isExpanded: boolean) => void
}

/** The appointments of one day, below a strip of days to select from. */
export function Agenda({
  from,
  to,
  freeDays,
  appointments,
  onOpen,
  isComing,
  isComplete,
  isExpanded,
  onExpand,
}: Props) {
  const t = useT()
  const locale = useLanguage()
  const { view, change } = useCalendar()
  const days = useMemo(() => {
    // The length of an array must be whole and would be cut down, so a difference of 6.96 days
    // would lose the last day without rounding.
    return Array.from({ length: Math.round(to.diff(from, 'days').days) }, (_, index) => {
      const day = from.plus({ days: index })
      // An appointment over several days is listed on each day it touches. One from 22:00 to 00:00
      // is not on the next day, because its end is not after that day's start. The second test for
      // the start keeps an appointment without a duration that lies exactly at midnight.
      const isOn = ({ start, end }: ShownAppointment) => start < day.plus({ days: 1 }) && (end > day || start >= day)
      return { day, listed: appointments.filter(isOn) }
    })
  }, [appointments, from, to])
  const label = useTile('strip')
  const colorOf = useColorOf()
  const isWide = useIsScreenFrom('sm')
  // The number of labels that fit in a day. With five appointments, a week shows two and "+3", a
  // month one and "+4".
  const room = isExpanded ? 1 : 2
  // Stays empty if the selected date is outside the period of the strip.
  const ofDay = days.find(({ day }) => day.toISODate() === view.date)?.listed ?? []
  const today = useToday()
  // The waiting lines and the note about an empty day depend on separate flags. After a failed
  // load neither is shown, so the day is not wrongly called empty.
  return (
    <div className={css.agenda}>
      <div className={css.strip} data-week={!isExpanded || undefined}>
        {days.slice(0, 7).map(({ day }) => (
          <small key={day.weekday}>{day.setLocale(locale).toFormat('ccc')}</small>
        ))}
        {days.map(({ day, listed }) => {
          const date = day.toISODate()!
          return (
            <button
              key={date}
              type="button"
              className={css.day}
              aria-label={day.setLocale(locale).toFormat('cccc, d. MMMM')}
              aria-current={date === today ? 'date' : undefined}
              aria-pressed={date === view.date}
              data-busy={listed.length > 0 || undefined}
              data-off={day.weekday > 5 || freeDays.includes(date) || undefined}
              onClick={() => change({ date })}
            >
              <b>{day.day}</b>
              {isWide ? (
                <>
                  {listed.slice(0, room).map((shown) => (
                    <span key={shown.id} className={css.label}>
                      {label(shown)}
                    </span>
                  ))}
                  {listed.length > room && <small>+{listed.length - room}</small>}
                </>
              ) : (
                <span className={css.bars}>
                  {listed.slice(0, MOST_BARS).map((shown) => (
                    <i key={shown.id} style={{ background: colorOf(shown) }} />
                  ))}
                </span>
              )}
            </button>
          )
        })}
        <IconButtonWithTooltip
          className={css.size}
          icon={isExpanded ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
          tooltip={t(isExpanded ? 'COMMON.SHOW_WEEK' : 'COMMON.SHOW_MONTH')}
          aria-expanded={isExpanded}
          onClick={() => onExpand(!isExpanded)}
        />
      </div>
      {ofDay.length > 0 && <AgendaList appointments={ofDay} onOpen={onOpen} isToday={view.date === today} />}
      {isComing && !ofDay.length && <ComingLines />}
      {isComplete && !ofDay.length && <p className={css.empty}>{t('CALENDAR.NOTHING_PLANNED')}</p>}
    </div>
  )
}

/** A phone shows the appointments of a day as small bars. */
const MOST_BARS = 3

interface ListProps extends Pick<Props, 'appointments' | 'onOpen'> {
  /** Shows the current time among the appointments. */
  isToday?: boolean
}

/** The appointments of a day in a list. */
export function AgendaList({ appointments, onOpen, isToday }: ListProps) {
  const tile = useTile('agenda')
  const now = DateTime.fromMillis(useMinute())
  // The line with the time goes above the first appointment that is still to come. At 10:30, with
  // starts at 9:00, 10:00 and 11:00, that is the one at 11:00. If there is none, the line goes to
  // the end of the list. Whole days are skipped, as they have no time to compare.
  const next = appointments.find(({ start, isWholeDay }) => !isWholeDay && start > now)
  const line = isToday && (
    <li className={css.now} aria-hidden>
      {formatDateTime(now, 'TIME_SIMPLE')}
    </li>
  )
  // An appointment counts as past once its end is reached, so one that is still running does not.
  return (
    <ul className={css.list}>
      {appointments.map((shown) => (
        <Fragment key={shown.id}>
          {shown === next && line}
          <li data-past={(isToday && shown.end <= now) || undefined}>
            <button type="button" onClick={() => onOpen(shown)}>
              {tile(shown)}
            </button>
          </li>
        </Fragment>
      ))}
      {!next && line}
    </ul>
  )
}
