import type { DateTime } from 'luxon'

/** The day on which the business year began that a day lies in. It is a calendar year where nobody has said otherwise. */
export function businessYearStart(day: DateTime, firstMonth = 1) {
  const start = day.startOf('year').set({ month: firstMonth })
  return start > day ? start.minus({ years: 1 }) : start
}

/** "26" or, where it does not begin in January, "26/27"; `back` counts the years before the one that the month lies in. */
export function businessYearLabel(month: DateTime, firstMonth: number | undefined, back = 0) {
  if (!firstMonth) return month.minus({ years: back }).toFormat('yyyy')
  const start = businessYearStart(month, firstMonth).minus({ years: back })
  return firstMonth === 1 ? start.toFormat('yy') : `${start.toFormat('yy')}/${start.plus({ years: 1 }).toFormat('yy')}`
}
