import { DateCalendar, type DateCalendarProps } from '@mui/x-date-pickers/DateCalendar'
import { DateTime } from 'luxon'
import { useDeferredValue, useMemo } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { CalendarLocale } from './CalendarLocale.tsx'
import css from './InlineCalendar.module.css'

interface Props extends Omit<DateCalendarProps, 'value' | 'onChange'> {
  value?: DateTime | null
  onChange?: (date: DateTime) => void
}

/**
 * A calendar month in which the user chooses a day. It follows the text that is typed into its field, but renders after
 * it, so that typing stays fast.
 */
export function InlineCalendar({ value = null, onChange, ...calendar }: Props) {
  const t = useT()
  // For each new object, the calendar returns to the month of the value. The first click on an arrow, which also takes the
  // focus from the field, would then do nothing.
  const iso = value?.toISO()
  const day = useMemo(() => (iso ? DateTime.fromISO(iso) : null), [iso])
  const month = (
    <div className={css.box}>
      <DateCalendar
        reduceAnimations
        showDaysOutsideCurrentMonth
        fixedWeekNumber={6}
        dayOfWeekFormatter={(day) => day.toFormat('ccc')}
        value={day}
        onChange={(date, state) => date && state === 'finish' && onChange?.(date)}
        {...calendar}
      />
      <BaseActionButton title={t('COMMON.TODAY')} onClick={() => onChange?.(DateTime.now().startOf('day'))} />
    </div>
  )
  return <CalendarLocale>{useDeferredValue(month)}</CalendarLocale>
}
