import type { ReactNode } from 'react'
import type { VacationStats } from '../../data/vacationEntitlement.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import css from './AbsenceFigures.module.css'

interface Props {
  stats: VacationStats
  /** The number of days in the current request. */
  selected?: number
  /** How many of them reduce the remaining vacation. */
  taken?: number
  className?: string
}

/** The vacation days of a person in a year: total, used and remaining. */
export function AbsenceFigures({ stats, selected, taken = 0, className = '' }: Props) {
  const t = useT()
  const { year, base, carriedOver, used, remaining, isOpen, isUnknown, pending } = stats
  const unknown = pending ? <ComingValue width="4rem" /> : '-'
  return (
    <dl className={`${css.figures} ${className}`}>
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.TOTAL', { year })}
        days={isOpen || isUnknown ? undefined : base}
        unknown={unknown}
        info={
          // The line has its height from the start. Otherwise it would push the current month below the edge.
          (pending && '\u00a0') ||
          (carriedOver > 0 && t('VACATION.VACATION_DAYS.FROM_LAST_YEAR', { days: dayNumber(carriedOver) }))
        }
      />
      <AbsenceDayCount label={t('VACATION.VACATION_DAYS.USED')} days={isUnknown ? undefined : used} unknown={unknown} />
      {selected !== undefined && <AbsenceDayCount label={t('VACATION.VACATION_DAYS.SELECTED')} days={selected} />}
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.REMAINING')}
        days={isOpen || isUnknown ? undefined : remaining - taken}
        unknown={unknown}
      />
    </dl>
  )
}

const dayNumber = (days: number) => formatNumber(days, { minimum: 0 })

interface DayCountProps {
  label: string
  days?: number
  /** Shown if the number of days is not known. */
  unknown?: ReactNode
  info?: string | false
}

function AbsenceDayCount({ label, days, unknown, info }: DayCountProps) {
  const t = useT()
  return (
    <div className={css.figure}>
      <dt>{label}</dt>
      <dd>
        {days === undefined ? unknown : t(days === 1 ? 'ABSENCE.DAY' : 'ABSENCE.DAYS', { days: dayNumber(days) })}
        {info && <small>{info}</small>}
      </dd>
    </div>
  )
}
