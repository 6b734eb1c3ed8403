import { DateTime } from 'luxon'
import { SettingsCatalogue } from './catalogue.ts'
import { useSetting } from './SettingsProvider.tsx'

/** The user's working hours; "08:00" to "17:00" by default. */
export function useWorkDayHours() {
  const { value: start } = useSetting(SettingsCatalogue.calendarWorkDayStart())
  const { value: end } = useSetting(SettingsCatalogue.calendarWorkDayEnd())
  return { workDayStart: timeOf(start, '08:00'), workDayEnd: timeOf(end, '17:00') }
}

/**
 * The time is stored with the date on which it was chosen, and with the offset of the place. It is the same time of day
 * everywhere. Only a time in UTC must be converted.
 */
export function timeOf(stored: string | null, standard: string) {
  const moment = DateTime.fromISO(stored ?? '', { setZone: !stored?.endsWith('Z') })
  return moment.isValid ? moment.toFormat('HH:mm') : standard
}
