import { DateTime } from 'luxon'
import { useCallback, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useToday } from '../../lib/useToday.ts'

/** A day that was chosen, and the day on which it was: tomorrow begins with tomorrow. */
let chosen: { date: string; on: string } | undefined

const presets = { day: 'today', week: 'currentWeek', month: 'currentMonth', year: undefined } as const

/** The shown day, week or month. It is remembered while the page is open, whatever else is looked at. */
export function usePeriod() {
  const today = useToday()
  const unit = useSetting(SettingsCatalogue.overviewTimeUnitConfig()).value
  const [choice, setChoice] = useState(chosen)
  const moment = DateTime.fromISO(choice?.on === today ? choice.date : today)
  return {
    unit,
    moment,
    from: moment.startOf(unit),
    to: moment.endOf(unit),
    preset: moment.hasSame(DateTime.fromISO(today), unit) ? presets[unit] : undefined,
    show: useCallback(
      (date: DateTime) => {
        chosen = { date: date.toISODate()!, on: today }
        setChoice(chosen)
      },
      [today],
    ),
  }
}
