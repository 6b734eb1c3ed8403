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
  /** The last choice and the places of the columns at that time. */
  const kept = useRef<{ minute?: number; places: number[] }>({ places: [] })
  const [time, minute] = [value?.toMillis(), value?.minute]
  const columns = () => [...clock.current!.children]
  // The clock scrolls to each new value. After a choice it must not: the next tap would hit another number.
  useLayoutEffect(() => {
    const { places, minute: chosen } = kept.current
    for (const [index, top] of places.entries()) columns()[index]!.scrollTop = top
    kept.current = { places: [] }
    if (!places.length || minute === chosen) return
    // Another hour can also replace the minutes. The new ones come into view when the user pauses.
    const pause = setTimeout(() => {
      const minutes = columns()[1] as HTMLElement
      const current = minutes.querySelector<HTMLElement>('[aria-selected=true]')
      if (current) minutes.scrollTo({ top: current.offsetTop, behavior: 'smooth' })
    }, 700)
    return () => clearTimeout(pause)
  }, [time, minute])
  return (
    <CalendarLocale>
      <MultiSectionDigitalClock
        ref={clock}
        ampm={false}
        timeSteps={{ hours: 1, minutes: 1 }}
        value={value}
        onChange={(chosen: DateTime | null) => {
          if (!chosen) return
          kept.current = { minute: chosen.minute, places: columns().map(({ scrollTop }) => scrollTop) }
          onChange(chosen)
        }}
        autoFocus={autoFocus}
      />
    </CalendarLocale>
  )
}
