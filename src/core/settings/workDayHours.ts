import { DateTime } from 'luxon'
import { SettingsCatalogue } from './catalogue.ts'
import { useSetting } from './SettingsProvider.tsx'

/** The user's working hours; "08:00" to "17:00" by default. */
export function useWorkDayHours() {
  const { value: start } = useSetting(SettingsCatalogue.calendarWorkDayStart())
  const { value: end } = useSetting(SettingsCatalogue.calendarWorkDayEnd())
  return { workDayStart: timeOf(start, '08:00'), workDayEnd: timeOf(end, '17:00') }
}

/** Other programs store the time with the date on which it was chosen. */
function timeOf(stored: string | null, standard: string) {
  const moment = DateTime.fromISO(stored ?? '')
  return moment.isValid ? moment.toFormat('HH:mm') : standard
}
