import type { DateTime } from 'luxon'

/** The first day of the business year that contains `day`. By default it is the calendar year. */
export function businessYearStart(day: DateTime, firstMonth = 1) {
  const start = day.startOf('year').set({ month: firstMonth })
  return start > day ? start.minus({ years: 1 }) : start
}

/**
 * Formats a business year as "26", or as "26/27" if it does not begin in January. `back` is the number of years before
 * that of `month`.
 */
export function businessYearLabel(month: DateTime, firstMonth: number | undefined, back = 0) {
  if (!firstMonth) return month.minus({ years: back }).toFormat('yyyy')
  const start = businessYearStart(month, firstMonth).minus({ years: back })
  return firstMonth === 1 ? start.toFormat('yy') : `${start.toFormat('yy')}/${start.plus({ years: 1 }).toFormat('yy')}`
}
