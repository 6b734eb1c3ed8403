import { MultiSectionDigitalClock } from '@mui/x-date-pickers/MultiSectionDigitalClock'
import type { DateTime } from 'luxon'
import { CalendarLocale } from './CalendarLocale.tsx'

interface Props {
  value: DateTime | null
  onChange: (time: DateTime) => void
  autoFocus?: boolean
}

/**
 * Two columns to choose the hour and the minute. Each choice keeps the other part of the shown time, so a new time must
 * be shown before the next tap.
 */
export function TimeWheels({ value, onChange, autoFocus }: Props) {
  return (
    <CalendarLocale>
      <MultiSectionDigitalClock
        ampm={false}
        timeSteps={{ hours: 1, minutes: 1 }}
        value={value}
        onChange={(time: DateTime | null) => time && onChange(time)}
        autoFocus={autoFocus}
      />
    </CalendarLocale>
  )
}
