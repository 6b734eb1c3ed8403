import { MultiSectionDigitalClock } from '@mui/x-date-pickers/MultiSectionDigitalClock'
import type { DateTime } from 'luxon'
import { useLayoutEffect, useRef } from 'react'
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
  const clock = useRef<HTMLDivElement>(null)
  const places = useRef<number[]>([])
  const time = value?.toMillis()
  const columns = () => [...clock.current!.children]
  // The clock scrolls to each new value. After a choice it must not: the next tap would hit another number.
  useLayoutEffect(() => {
    for (const [index, top] of places.current.entries()) columns()[index]!.scrollTop = top
    places.current = []
  }, [time])
  return (
    <CalendarLocale>
      <MultiSectionDigitalClock
        ref={clock}
        ampm={false}
        timeSteps={{ hours: 1, minutes: 1 }}
        value={value}
        onChange={(chosen: DateTime | null) => {
          if (!chosen) return
          places.current = columns().map(({ scrollTop }) => scrollTop)
          onChange(chosen)
        }}
        autoFocus={autoFocus}
      />
    </CalendarLocale>
  )
}
