import { DateTime } from 'luxon'
import type { Arrangement, DrawnPeriod } from '../../ui/scheduler/types.ts'
import type { AppointmentPeriod } from '../data/periods.ts'
import { getInclusiveEndDate } from '../data/periods.ts'

/** Where days list what happens and nobody has a row of his own, a day that is clicked stands for some hours of it. */
const hasHoursUnseen: Arrangement[] = ['week', 'weekByColumns', 'monthByColumns']

/**
 * When an appointment takes place that somebody has drawn. Of a day without a scale of hours it gets the next full hour
 * if that is today, else the first hour of work; of several days all hours of work.
 */
export function periodOfDrawn(
  { start, end, isOnDays }: DrawnPeriod,
  arrangement: Arrangement,
  workDay: { start: string; end: string },
): AppointmentPeriod {
  const last = getInclusiveEndDate(isOnDays, end)
  if (!isOnDays || !hasHoursUnseen.includes(arrangement)) return { start, end: last, isWholeDay: isOnDays }
  const at = (day: DateTime, time: string) => DateTime.fromISO(`${day.toISODate()}T${time}`)
  const begin = at(start, workDay.start)
  if (!start.hasSame(last, 'day')) return { start: begin, end: at(last, workDay.end), isWholeDay: false }
  const now = DateTime.now()
  const next = now.startOf('hour').plus({ hours: 1 })
  const from = start.hasSame(now, 'day') && next > begin && next.hasSame(now, 'day') ? next : begin
  return { start: from, end: from.plus({ hours: 1 }), isWholeDay: false }
}
