import { DateTime } from 'luxon'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { MAX_PRESENT_HOURS, type TimeTrackerResult } from './presence.ts'

export const tooLongWarning = () => t('TIME_TRACKER.MAX_HOURS_WARNING', { hours: MAX_PRESENT_HOURS })

/** Returns "Anwesend seit 7:42 Uhr", or a short form for narrow screens. */
export function trackerLabel(result: TimeTrackerResult, isShort = false) {
  const { state, presentSince, pausedSince, stoppedSince } = result
  const since = { initial: undefined, running: presentSince, paused: pausedSince, stopped: stoppedSince }[state]
  // Without its day, a forgotten check-out would look like a short presence.
  const format = !since || since.hasSame(DateTime.now(), 'day') ? 'TIME_SIMPLE' : 'dd.MM. HH:mm'
  return t(`TIME_TRACKER.INFO_LABEL.${state}${isShort ? '_short' : ''}`, { time: formatDateTime(since, format) })
}
