import { DateTime } from 'luxon'
import { useCallback, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useToday } from '../../lib/useToday.ts'

/** The selected date and the date of the selection. It only applies on that day. */
let chosen: { date: string; on: string } | undefined

const presets = { day: 'today', week: 'currentWeek', month: 'currentMonth', year: undefined } as const

/** The selected day, week or month. It stays selected until the page is reloaded. */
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
