import { LockKeyhole } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import css from './AppointmentTile.module.css'
import type { ShownAppointment } from './appointmentCards.ts'

/** A long text may take two lines where there is room. */
export interface TileLine {
  text: string
  isTall?: boolean
}

interface Props {
  shown: ShownAppointment
  color: string | undefined
  /** What stands under the title. */
  lines: readonly TileLine[]
  isTitleTall: boolean
  owner: ReactNode
}

/** An appointment wherever the calendar shows one: the colour is its edge and a tint, the text keeps its ink. */
export function AppointmentTile({ shown, color, lines, isTitleTall, owner }: Props) {
  const { appointment, start, isWholeDay } = shown
  const { title, privat } = appointment
  return (
    <span className={css.tile} style={{ '--tile': color } as CSSProperties}>
      <strong data-tall={isTitleTall || undefined}>{title}</strong>
      {lines.map(({ text, isTall }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place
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

/** "11:00 - 12:30 Uhr"; English has no word behind it. */
export function timeText({ start, end, isWholeDay }: ShownAppointment) {
  if (isWholeDay) return t('COMMON.WHOLEDAYEVENT')
  return `${formatDateTime(start, 'TIME_SIMPLE')} - ${formatDateTime(end, 'TIME_SIMPLE')} ${t('CALENDAR.CLOCK')}`.trimEnd()
}
