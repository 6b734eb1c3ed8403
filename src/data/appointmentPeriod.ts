import { DateTime } from 'luxon'
import { atOffice, fixWholeDayAppointmentDates, writeMoment } from '../i18n/dates.ts'
import { rememberEach } from '../lib/remember.ts'
import type { Period } from './period.ts'

/** The fields that tell when an appointment is. */
export const periodFields = {
  startDate: null,
  endDate: null,
  isWholeDay: null,
  fromAbsolute: null,
  toAbsolute: null,
} as const

/**
 * The conditions for the appointments of a period. Whole days are stored as midnights of the server's time zone, so the
 * conditions include half a day more on both sides. `inPeriod` removes the appointments outside of the period.
 */
export const periodFilter = ({ from, to }: Period) =>
  [
    { startDate: { $lt: to.plus({ hours: 12 }).toISO() } },
    { endDate: { $gte: from.minus({ hours: 12 }).toISO() } },
  ] as const

interface Dates {
  startDate: string
  endDate: string
}

/** Returns the same object for an unchanged appointment, so that it is not drawn again. */
const fixedIn = rememberEach((appointment: Dates, _zone: string) => fixWholeDayAppointmentDates(appointment))

/** The appointments that lie at least partly in the period. Whole days are the same in every time zone. */
export function inPeriod<A extends Dates>(appointments: readonly (A | null)[], { from, to }: Period) {
  const zone = DateTime.local().zoneName
  return appointments.flatMap((appointment): A[] => {
    if (!appointment) return []
    const fixed = fixedIn(appointment, zone) as A
    // A calendar checks hundreds of them after each change, which would take DateTime several milliseconds.
    const [start, end] = [Date.parse(fixed.startDate), Date.parse(fixed.endDate)]
    // An appointment that ends when the period starts is not part of it, unless it has no duration.
    return start < +to && (end > +from || start >= +from) ? [fixed] : []
  })
}

/** The dates to send. Whole days are stored in the time zone of the office, and include their last day. */
export const datesToSend = ({ start, end, isWholeDay }: { start: DateTime; end: DateTime; isWholeDay: boolean }) => ({
  startDate: writeMoment(isWholeDay ? atOffice(start.startOf('day')) : start),
  endDate: writeMoment(isWholeDay ? atOffice(end.endOf('day')) : end),
})
