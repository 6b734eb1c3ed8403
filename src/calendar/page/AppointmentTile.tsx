import { LockKeyhole } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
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
  /** Shown below the title. */
  lines: readonly TileLine[]
  isTitleTall: boolean
  owner: ReactNode
}

/** An appointment in any view of the calendar. Its colour is used for the edge and the background, not for the text. */
export function AppointmentTile({ shown, color, lines, isTitleTall, owner }: Props) {
  const { appointment, start, isWholeDay } = shown
  const { title, privat } = appointment
  return (
    <span className={css.tile} style={{ '--tile': color } as CSSProperties}>
      <strong data-tall={isTitleTall || undefined}>{title}</strong>
      {lines.map(({ text, isTall }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is identified by its position
        <span key={index} className={css.line} data-tall={isTall || undefined}>
          {text || '\u00a0'}
        </span>
      ))}
      <span className={text.unseen}>
        {formatDateTime(start, 'PERIOD', { periodEnd: appointment.endDate, isWholeDay })}
      </span>
      <span className={css.marks}>
        {privat && <LockKeyhole size={12} aria-hidden />}
        {owner}
      </span>
    </span>
  )
}

/** "11:00 - 12:30 Uhr". In English there is no word after the time. */
export function timeText({ start, end, isWholeDay }: ShownAppointment) {
  if (isWholeDay) return t('COMMON.WHOLEDAYEVENT')
  return `${formatDateTime(start, 'TIME_SIMPLE')} - ${formatDateTime(end, 'TIME_SIMPLE')} ${t('CALENDAR.CLOCK')}`.trimEnd()
}
