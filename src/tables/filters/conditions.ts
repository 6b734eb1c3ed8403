import type { FilterCondition } from '../../data/request.ts'
import { type DateRange, resolveDateSpan } from './dateRange.ts'
import type { FilterChoice, NumberRange } from './filterTypes.ts'

// These functions convert the value of a filter into a condition for the server. Undefined means no condition.

export const toSearchFilter = (value: unknown): FilterCondition => ({
  $eq: typeof value === 'string' ? `%${value.trim()}%` : String(value),
})

/** Selecting both yes and no means no condition. */
const oneOf =
  (yes: string, no: string) =>
  (choices: FilterChoice[] = []): FilterCondition | undefined =>
    choices.length === 1 ? { $eq: choices[0]!.id ? yes : no } : undefined
export const toBooleanFilter = oneOf('true', 'false')
/** For fields in which the server stores yes as -1. */
export const toBooleanNumberFilter = oneOf('-1', '0')

export function toDateRangeFilter(start: DateRange['startDate'], end?: DateRange['endDate']): FilterCondition {
  const { startDate, endDate } = resolveDateSpan(start, end)
  return { ...(startDate && { $gte: startDate.toISO() }), ...(endDate && { $lt: endDate.toISO() }) }
}

export const toNumberRangeFilter = (from: NumberRange['from'], to: NumberRange['to']): FilterCondition => ({
  ...(from != null && { $gte: from }),
  ...(to != null && { $lte: to }),
})

export const toIdsFilter = (choices: FilterChoice[]): FilterCondition => ({ $in: choices.map(({ id }) => id) })
