import { ArrowRight, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { formatMinutes } from '../hours.ts'
import type { DayItem } from './dayItems.ts'
import css from './ProjectTimeList.module.css'

interface Props {
  items: readonly DayItem[]
  onOpen: (item: DayItem) => void
  /** Hides the proposal that comes from an appointment. */
  onHide: (appointmentId: number) => void
  /** Shown below the last entry. */
  children?: ReactNode
}

/** The entries of a day as a list. */
export function ProjectTimeList({ items, onOpen, onHide, children }: Props) {
  const t = useT()
  return (
    <>
      <ul className={css.list}>
        {items.map((item) => (
          <li key={item.id} data-proposed={item.appointment ? '' : undefined}>
            <button type="button" onClick={() => onOpen(item)}>
              <span className={css.time}>
                {item.appointment && <AddIcon size={16} title={t('TIME_TRACKER.APPOINTMENT_SUGGESTION')} />}
                <Time item={item} />
              </span>
              <span className={css.text}>
                <span>{item.title || '-'}</span>
                {item.lines.map(({ label, text }) => (
                  <small key={label} title={text}>
                    {t(label)}: {text}
                  </small>
                ))}
              </span>
            </button>
            {item.appointment && (
              <IconButtonWithTooltip
                quiet
                size="small"
                className={css.hide}
                icon={<X size={16} />}
                tooltip={t('TIME_TRACKER.HIDE_APPOINTMENT_SUGGESTIONS')}
                onClick={() => onHide(item.appointment!.id)}
              />
            )}
          </li>
        ))}
      </ul>
      {children}
    </>
  )
}

function Time({ item: { isAmount, start, end, minutes } }: { item: DayItem }) {
  if (isAmount) return <>{formatMinutes(minutes)} h</>
  return (
    <>
      {start.toFormat('HH:mm')} <ArrowRight size={12} aria-label="–" /> {end.toFormat('HH:mm')}
    </>
  )
}
