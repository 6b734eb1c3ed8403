import type { DateTime } from 'luxon'
import { readMoment, writeMoment } from '../../i18n/dates.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

export type Side = 'startDate' | 'endDate'

/**
 * What follows when one side of a period was set: nothing ends before it begins. The other side moves to the same day,
 * and beyond its own time of day only as far as it must.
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
