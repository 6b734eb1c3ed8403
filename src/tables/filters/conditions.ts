import type { DateTime } from 'luxon'
import type { DataFilter, FilterCondition } from '../../data/request.ts'
import { storedAs } from '../../i18n/dates.ts'
import { type DateRange, resolveDateSpan } from './dateRange.ts'
import type { FilterChoice, NumberRange } from './filterTypes.ts'

// These functions convert the value of a filter into a condition for the server. Undefined means no condition.

/** Selecting both yes and no means no condition. */
const oneOf =
  (yes: string, no: string) =>
  (choices: FilterChoice[] = []): FilterCondition | undefined =>
    choices.length === 1 ? { $eq: choices[0]!.id ? yes : no } : undefined
export const toBooleanFilter = oneOf('true', 'false')
/** For fields in which the server stores yes as -1. */
export const toBooleanNumberFilter = oneOf('-1', '0')

/**
 * The conditions for a field with days or moments. A stored day is midnight of the office, which is the evening before for
 * users west of it: it counts as the day that the list shows.
 */
export function dateConditions(path: string, start: DateRange['startDate'], end?: DateRange['endDate']): DataFilter {
  const { startDate, endDate } = resolveDateSpan(start, end)
  if (!startDate && !endDate) return []
  const [first, tooLate] = [earlyDays(startDate), earlyDays(endDate?.plus({ days: 1 }))]
  const period = {
    ...(startDate && { $gte: startDate.toISO() }),
    ...(endDate && { $lt: endDate.toISO() }),
    ...(tooLate.length > 0 && { $nin: tooLate }),
  }
  return [first.length ? { $or: [{ [path]: period }, { [path]: { $in: first } }] } : { [path]: period }]
}

/** The moments before a day as which the server can have stored it. */
function earlyDays(date: DateTime | null | undefined) {
  const day = date?.startOf('day')
  return day ? storedAs(day).flatMap((moment) => (moment < day ? [moment.toISO()] : [])) : []
}

export const toNumberRangeFilter = (from: NumberRange['from'], to: NumberRange['to']): FilterCondition => ({
  ...(from != null && { $gte: from }),
  ...(to != null && { $lte: to }),
})

export const toIdsFilter = (choices: FilterChoice[]): FilterCondition => ({ $in: choices.map(({ id }) => id) })
