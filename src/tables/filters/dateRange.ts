import { DateTime, type DateTimeUnit } from 'luxon'
import { type DateRangePreset, dateRangePresets } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'

export type DateBound = Date | string | null | undefined

/** A date filter. `startDate` may be a preset without an end date; it is converted to dates for each request. */
export interface DateRange {
  startDate?: DateBound
  endDate?: DateBound
  span?: DateSpan
}

/** The units of the calendar period that a range covers. */
interface DateSpan {
  startDate: DateTimeUnit | null
  endDate: DateTimeUnit | null
}

export const isDateRangePreset = (value: unknown): value is DateRangePreset =>
  typeof value === 'string' && Object.hasOwn(dateRangePresets, value)

const presetUnits: Record<DateRangePreset, 'day' | 'week' | 'month' | 'year'> = {
  today: 'day',
  todayAndPast: 'day',
  currentWeek: 'week',
  currentMonth: 'month',
  currentYear: 'year',
}

/** Converts a bound to a date. Returns null if it is empty or invalid. */
export function toDate(bound: DateBound): DateTime<true> | null {
  if (!bound) return null
  const date = bound instanceof Date ? DateTime.fromJSDate(bound) : DateTime.fromISO(bound)
  return date.isValid ? date : null
}

export function resolveDateSpan(start: DateRange['startDate'], end?: DateBound) {
  const now = DateTime.now()
  if (!isDateRangePreset(start)) return { startDate: toDate(start), endDate: toDate(end) }
  const unit = presetUnits[start]
  return { startDate: start === 'todayAndPast' ? null : now.startOf(unit), endDate: now.endOf(unit) }
}

export function detectDateSpan(start: DateRange['startDate'], end?: DateBound): DateSpan {
  if (isDateRangePreset(start))
    return { startDate: start === 'todayAndPast' ? null : presetUnits[start], endDate: presetUnits[start] }
  const now = DateTime.now()
  const [from, to] = [toDate(start), toDate(end)]
  if (!to) return { startDate: null, endDate: null }
  if (!from) return { startDate: null, endDate: to.hasSame(now, 'day') ? 'day' : null }
  const unit = (['day', 'week', 'month', 'year'] as const).find(
    (unit) => from.hasSame(now.startOf(unit), 'day') && to.hasSame(now.endOf(unit), 'day'),
  )
  return { startDate: unit ?? null, endDate: unit ?? null }
}

/** For example "Aktueller Monat" or "ab 3.5.2024". Two dates are shortened as far as possible: "03 - 17.5.2024". */
export function formatDateFilterLabel(start: DateRange['startDate'], end?: DateBound, withPrefix = true) {
  if (isDateRangePreset(start)) return t(dateRangePresets[start])
  const [from, to] = [toDate(start), toDate(end)]
  if (from && to) {
    if (from.hasSame(to, 'day')) return to.toFormat('dd.M.yyyy')
    const short = from.hasSame(to, 'month') ? 'dd' : from.hasSame(to, 'year') ? 'dd.M.' : 'dd.M.yyyy'
    return `${from.toFormat(short)} - ${to.toFormat('dd.M.yyyy')}`
  }
  const date = (from ?? to)?.toFormat('d.M.yyyy')
  if (!date) return undefined
  return withPrefix ? `${t(from ? 'COMMON.TIME_FROM' : 'COMMON.TIME_UNTIL')} ${date}` : date
}
