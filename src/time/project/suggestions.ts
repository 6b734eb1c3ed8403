import { DateTime } from 'luxon'
import { useCallback, useMemo } from 'react'
import { inPeriod, periodFields, periodFilter } from '../../data/appointmentPeriod.ts'
import { useEntityEvents } from '../../data/events.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { readMoment } from '../../i18n/dates.ts'
import type { RecordOf } from '../../model/fields.ts'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import { isOnClock } from './bookedTime.ts'
import type { TimeTrackingKind } from './lastKind.ts'
import type { ProjectTime } from './projectTimeDay.ts'
import { bookedPartnerFields, bookedProjectFields, picked } from './projectTimeFields.ts'

const appointmentFields = {
  id: null,
  title: null,
  ...periodFields,
  businessPartner: { id: null, businessPartnerType: null, data: { customer: bookedPartnerFields } },
  project: { ...bookedProjectFields, customer: { id: null } },
  projectProcess: picked.process,
  appointmentAttendeeList: [{ id: null, user: { id: null, displayName: null } }],
  user: { id: null },
} as const
export type DayAppointment = RecordOf<'appointment', typeof appointmentFields>

/** The appointments of a person that lie at least partly on a day. */
export function useDayAppointments(day: string, userId: number | undefined) {
  const { data } = useDataProvider({
    entity: 'appointment',
    operationName: 'GetAppointmentsOfDay',
    data: appointmentFields,
    filter: [{ 'user.id': { $eq: userId } }, ...periodFilter(periodOfDay(day))],
    sort: [{ field: 'startDate', direction: 'ASCENDING' }],
    live: true,
    skip: userId === undefined,
  })
  return useMemo(
    // While the server has not answered, `data` still hold the previous person's appointments.
    () => inPeriod(data, periodOfDay(day)).filter(({ user }) => user?.id === userId),
    [data, day, userId],
  )
}

const periodOfDay = (day: string) => {
  const from = DateTime.fromISO(day)
  return { from, to: from.plus({ days: 1 }) }
}

interface SuggestedTime {
  timeTrackingKind: TimeTrackingKind
  start: DateTime
  end: DateTime
  /** In hours. */
  amount: number
}

const LONG = 8
const [NINE, FIVE] = [9, 17]

/**
 * The hours that an appointment suggests for a day. An appointment over midnight counts on each day with the part that
 * lies on it. Whole days and long parts count as working time from nine to five. Short parts keep their own times, and so
 * do long parts outside these hours, such as a night shift.
 */
export function suggestProjectTimeFromAppointment(
  { startDate, endDate, isWholeDay }: Pick<DayAppointment, 'startDate' | 'endDate' | 'isWholeDay'>,
  day: string,
): SuggestedTime {
  const { from, to } = periodOfDay(day)
  const work = { start: from.set({ hour: NINE }), end: from.set({ hour: FIVE }) }
  if (isWholeDay) return { timeTrackingKind: 'ANZAHL', ...work, amount: LONG }
  const part = {
    start: DateTime.max(DateTime.fromISO(startDate), from),
    end: DateTime.min(DateTime.fromISO(endDate), to),
  }
  const share = hoursOf({ start: DateTime.max(part.start, work.start), end: DateTime.min(part.end, work.end) })
  if (hoursOf(part) >= LONG && share > 0) return { timeTrackingKind: 'ANZAHL', ...work, amount: share }
  return { timeTrackingKind: 'VON_BIS', ...part, amount: hoursOf(part) }
}

/** Counts whole minutes. */
const hoursOf = ({ start, end }: Pick<SuggestedTime, 'start' | 'end'>) =>
  end.startOf('minute').diff(start.startOf('minute')).as('minutes') / 60

/**
 * Whether hours were booked for an appointment: an entry on its time that has its title or project, or an amount of hours
 * with its title.
 */
export function isBooked(appointment: DayAppointment, day: string, entries: readonly ProjectTime[]) {
  const { title, project } = appointment
  const { start, end } = suggestProjectTimeFromAppointment(appointment, day)
  return entries.some((entry) => {
    const hasTitle = !!title && entry.comment === title
    if (!isOnClock(entry)) return hasTitle
    const isThen = readMoment(entry.startDateTime) < end && readMoment(entry.endDateTime) > start
    return isThen && (hasTitle || (!!project && entry.project?.id === project.id))
  })
}

interface HiddenSuggestion {
  /** An appointment over several days has a suggestion for each day. */
  day: string
  appointmentId: number
  /** The entry that was booked for the appointment. If it is deleted, the appointment is suggested again. */
  entryId?: unknown
}

const none: readonly HiddenSuggestion[] = []

/** The appointments that the user does not want to book on this day, or has booked, until the page is reloaded. */
export function useHiddenSuggestions(day: string) {
  const { input: hidden = none, get, keep } = useKeptInput<readonly HiddenSuggestion[]>('hidden suggestions')
  const isHidden = useCallback(
    (appointmentId: number) => hidden.some((one) => one.day === day && one.appointmentId === appointmentId),
    [hidden, day],
  )
  const hide = useCallback(
    (appointmentId: number, entryId?: unknown) => keep([...(get() ?? none), { day, appointmentId, entryId }], false),
    [get, keep, day],
  )
  useEntityEvents((event) => {
    if (event.type === 'delete' && event.entity === 'timeTracking')
      keep(
        hidden.filter(({ entryId }) => !event.ids.includes(entryId as number)),
        false,
      )
  })
  /** Shows those that are not booked. */
  const showAgain = () =>
    keep(
      hidden.filter((one) => one.day !== day || one.entryId),
      false,
    )
  return { isHidden, hide, showAgain }
}
