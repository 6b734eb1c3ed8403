import { DateTime } from 'luxon'
import type { AnyRecord } from '../../data/request.ts'
import { readMoment } from '../../i18n/dates.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { bookedHours, isOnClock } from './bookedTime.ts'
import type { ProjectTime } from './projectTimeDay.ts'
import { type DayAppointment, suggestProjectTimeFromAppointment } from './suggestions.ts'

/** An item of the day view: a booked entry, or an appointment that can be booked. */
export interface DayItem {
  id: string
  start: DateTime
  end: DateTime
  /** Amounts of hours have no time of day. */
  isAmount: boolean
  minutes: number
  title: string
  lines: { label: TextKey; text: string }[]
  entryId?: number
  appointment?: DayAppointment
}

export function dayItems(day: string, entries: readonly ProjectTime[], appointments: readonly DayAppointment[]) {
  return [...entries.map((entry) => bookedItem(day, entry)), ...appointments.map((one) => proposedItem(day, one))].sort(
    (one, other) =>
      one.isAmount && other.isAmount ? one.minutes - other.minutes : one.start.toMillis() - other.start.toMillis(),
  )
}

function bookedItem(day: string, entry: ProjectTime): DayItem {
  const isAmount = !isOnClock(entry)
  const moment = (text: unknown) => (isAmount ? DateTime.fromISO(day) : readMoment(text))
  return {
    id: `entry ${entry.id}`,
    entryId: entry.id,
    start: moment(entry.startDateTime),
    end: moment(entry.endDateTime),
    isAmount,
    minutes: bookedHours(entry) * 60,
    title: entry.comment ?? '',
    lines: linesOf(entry),
  }
}

function proposedItem(day: string, appointment: DayAppointment): DayItem {
  const { start, end, amount, timeTrackingKind } = suggestProjectTimeFromAppointment(appointment, day)
  return {
    id: `appointment ${appointment.id}`,
    appointment,
    start,
    end,
    isAmount: timeTrackingKind === 'ANZAHL',
    minutes: amount * 60,
    title: appointment.title ?? '',
    lines: linesOf({ customer: customerOf(appointment), project: appointment.project }),
  }
}

/** Hours cannot be booked for suppliers. */
const customerOf = ({ businessPartner }: DayAppointment) =>
  businessPartner?.businessPartnerType === 'KUNDE' ? businessPartner.data : null

const linesOf = ({ project, customer, activityArticle, contract, ticket }: AnyRecord): DayItem['lines'] =>
  (
    [
      ['COMMON.PROJECT', project && [project.number, project.name]],
      ['COMMON.CUSTOMER', customer && [customer.name]],
      ['COMMON.ACTIVITY', activityArticle && [activityArticle.name]],
      ['COMMON.CONTRACT', contract && [contract.contractNumber, contract.note]],
      ['COMMON.TICKET', ticket && [ticket.number, ticket.title]],
    ] satisfies [TextKey, unknown][]
  ).flatMap(([label, parts]) => {
    const text = (parts || []).filter(Boolean).join(' | ')
    return text ? [{ label, text }] : []
  })

/** The presets of a new entry that is made from an appointment. */
export function presetsOf({ appointment, start, end, minutes, isAmount }: DayItem) {
  if (!appointment) return {}
  return {
    timeTrackingKind: isAmount ? 'ANZAHL' : 'VON_BIS',
    startDateTime: start.toISO(),
    endDateTime: end.toISO(),
    amount: minutes / 60,
    customer: customerOf(appointment),
    project: appointment.project,
    projectProcess: appointment.projectProcess,
    comment: appointment.title,
  }
}
