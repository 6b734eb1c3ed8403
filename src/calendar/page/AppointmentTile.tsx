import { LockKeyhole } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import { getInclusiveEndDate } from '../data/periods.ts'
import css from './AppointmentTile.module.css'
import type { ShownAppointment } from './appointmentCards.ts'

/** A tall line can wrap once if there is enough room. */
export interface TileLine {
  text: string
  isTall?: boolean
}

interface Props {
  shown: ShownAppointment
  color: string | undefined
  /** Shown above the title if the position of the card does not show the time. */
  time?: string
  /** Shown below the title. */
  lines: readonly TileLine[]
  titleLines: number
  /** One line of the usual size is too high. */
  isLow: boolean
  /** The text has no space around it. */
  isDense: boolean
  owner: ReactNode
}

/** An appointment in any view of the calendar. Its colour is used for the edge and the background, not for the text. */
export function AppointmentTile({ shown, color, time, lines, titleLines, isLow, isDense, owner }: Props) {
  const { appointment, start, end, isWholeDay } = shown
  const { title, privat } = appointment
  return (
    <span
      className={css.tile}
      data-dense={isDense || undefined}
      data-low={isLow || undefined}
      style={{ '--tile': color } as CSSProperties}
    >
      {time && (
        // Screen readers get the time with its date.
        <span className={`${css.line} ${css.time}`} aria-hidden>
          {time}
          {!isWholeDay && <span className={css.word}> {t('CALENDAR.CLOCK')}</span>}
        </span>
      )}
      <strong data-tall={titleLines > 1 || undefined} style={{ WebkitLineClamp: titleLines }}>
        {title}
      </strong>
      {lines.map(({ text, isTall }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is identified by its position
        <span key={index} className={css.line} data-tall={isTall || undefined}>
          {text}
        </span>
      ))}
      <span className={text.unseen}>
        {formatDateTime(start, 'PERIOD', { periodEnd: getInclusiveEndDate(isWholeDay, end), isWholeDay })}
      </span>
      {(privat || owner) && (
        <span className={css.marks}>
          {privat && <LockKeyhole size={12} aria-hidden />}
          {owner}
        </span>
      )}
    </span>
  )
}

/** "11:00 - 12:30", over several days "Mo 22:00 - Di 06:00". */
export function periodText({ start, end, isWholeDay }: ShownAppointment) {
  if (isWholeDay) return t('COMMON.WHOLEDAYEVENT')
  const isOneDay = end <= start.startOf('day').plus({ days: 1 })
  const format = isOneDay ? 'HH:mm' : end.diff(start).as('days') < 6 ? 'ccc HH:mm' : 'd.M. HH:mm'
  return `${formatDateTime(start, format)} - ${formatDateTime(end, format)}`
}

/** "11:00 - 12:30 Uhr". In English there is no word after the time. */
export const timeText = (shown: ShownAppointment) =>
  `${periodText(shown)} ${shown.isWholeDay ? '' : t('CALENDAR.CLOCK')}`.trimEnd()

/** For narrow columns: the start, or "- 10:00" on the last of several days. The days between have no time. */
export function shortTimeText({ start, end, isWholeDay }: ShownAppointment, day = start.startOf('day')) {
  if (isWholeDay) return undefined
  if (start >= day) return formatDateTime(start, 'TIME_SIMPLE')
  return end <= day.plus({ days: 1 }) ? `- ${formatDateTime(end, 'TIME_SIMPLE')}` : undefined
}
