import { DateTime } from 'luxon'
import type { Arrangement, DrawnPeriod } from '../../ui/scheduler/types.ts'
import type { AppointmentPeriod } from '../data/periods.ts'
import { getInclusiveEndDate } from '../data/periods.ts'

/** Layouts without a time scale in which a click on a day creates an appointment of some hours, not a whole day. */
const hasHoursUnseen: Arrangement[] = ['week', 'weekByColumns', 'monthByColumns']

/**
 * The period of an appointment that the user has drawn. On days without a time scale it is the next full hour today,
 * the first working hour on another day, and the working hours over several days.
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
