import type { VacationStats } from '../../data/vacationEntitlement.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import css from './AbsenceFigures.module.css'

interface Props {
  stats: VacationStats
  /** Days that are about to be taken, besides those that are. */
  selected?: number
  className?: string
}

/** What somebody has of vacation in a year, and what is left of it. */
export function AbsenceFigures({ stats, selected, className = '' }: Props) {
  const t = useT()
  const { year, base, carriedOver, used, remaining, isOpen } = stats
  return (
    <dl className={`${css.figures} ${className}`}>
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.TOTAL', { year })}
        days={isOpen ? undefined : base}
        info={
          carriedOver > 0 ? t('VACATION.VACATION_DAYS.FROM_LAST_YEAR', { days: dayNumber(carriedOver) }) : undefined
        }
      />
      <AbsenceDayCount label={t('VACATION.VACATION_DAYS.USED')} days={used} />
      {selected !== undefined && <AbsenceDayCount label={t('VACATION.VACATION_DAYS.SELECTED')} days={selected} />}
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.REMAINING')}
        days={isOpen ? undefined : remaining - (selected ?? 0)}
      />
    </dl>
  )
}

interface DayCountProps {
  label: string
  /** Missing as long as nobody has said it. */
  days?: number
  info?: string
}

function AbsenceDayCount({ label, days, info }: DayCountProps) {
  const t = useT()
  return (
    <div className={css.figure}>
      <dt>{label}</dt>
      <dd>
        {days === undefined ? '–' : t(days === 1 ? 'ABSENCE.DAY' : 'ABSENCE.DAYS', { days: dayNumber(days) })}
        {info && <small>{info}</small>}
      </dd>
    </div>
  )
}

const dayNumber = (days: number) => formatNumber(days, { minimum: 0 })
