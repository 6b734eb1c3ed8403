import type { VacationStats } from '../../data/vacationEntitlement.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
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
  const dayNumber = useDayNumber()
  const { year, base, carriedOver, used, remaining, isOpen, isUnknown } = stats
  return (
    <dl className={`${css.figures} ${className}`}>
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.TOTAL', { year })}
        days={isOpen || isUnknown ? undefined : base}
        info={
          carriedOver > 0 ? t('VACATION.VACATION_DAYS.FROM_LAST_YEAR', { days: dayNumber(carriedOver) }) : undefined
        }
      />
      <AbsenceDayCount label={t('VACATION.VACATION_DAYS.USED')} days={isUnknown ? undefined : used} />
      {selected !== undefined && <AbsenceDayCount label={t('VACATION.VACATION_DAYS.SELECTED')} days={selected} />}
      <AbsenceDayCount
        label={t('VACATION.VACATION_DAYS.REMAINING')}
        days={isOpen || isUnknown ? undefined : remaining - (selected ?? 0)}
      />
    </dl>
  )
}

/** With a comma or a point, as people of the language write it. */
function useDayNumber() {
  const language = useLanguage()
  return (days: number) => days.toLocaleString(language)
}

interface DayCountProps {
  label: string
  /** Missing as long as nobody knows. */
  days?: number
  info?: string
}

function AbsenceDayCount({ label, days, info }: DayCountProps) {
  const t = useT()
  const dayNumber = useDayNumber()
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
