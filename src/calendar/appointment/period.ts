import type { DateTime } from 'luxon'
import { readMoment, writeMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

export type Side = 'startDate' | 'endDate'

/**
 * Returns the other date after one was changed, if the appointment would otherwise end before it starts. It moves to
 * the same day, and past its own time only as far as necessary.
 */
export function following(set: Side, values: ValuesOf<'appointment'>): { [side in Side]?: string } {
  const other = set === 'startDate' ? 'endDate' : 'startDate'
  const [given, now] = [readMoment(values[set]), readMoment(values[other])]
  const isWrong = (moment: DateTime) => (set === 'startDate' ? moment < given : moment > given)
  if (!isWrong(now)) return {}
  const { year, month, day } = given
  const sameDay = now.set({ year, month, day })
  return { [other]: writeMoment(isWrong(sameDay) ? given : sameDay) }
}
