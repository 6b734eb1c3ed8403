import { DateTime } from 'luxon'
import type { TimeTrackingTemplate } from '../../core/settings/catalogue.ts'
import { periodFields } from '../../data/appointmentPeriod.ts'
import type { AnyRecord, AnyRequest, DataFilterItem } from '../../data/request.ts'
import { fixWholeDayAppointmentDates, formatDateTime } from '../../i18n/dates.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { bookedPartnerFields, bookedProjectFields } from '../project/projectTimeFields.ts'

/** The categories of templates in their order on screen; "last" contains the recent ones. */
export const categoryNames = ['last', 'task', 'contract', 'appointment', 'ticket'] as const
export type TemplateCategory = (typeof categoryNames)[number]

export const categoryTitles = {
  last: 'COMMON.TIMETRACKING.LAST_USED_TEMPLATES',
  task: 'COMMON.TASKS',
  contract: 'COMMON.CONTRACT_plural',
  appointment: 'COMMON.APPOINTMENTS',
  ticket: 'COMMON.TICKETS',
} satisfies Record<TemplateCategory, TextKey>

const assigned = {
  id: null,
  businessPartner: {
    id: null,
    businessPartnerType: null,
    data: { customer: bookedPartnerFields, supplier: bookedPartnerFields },
  },
  project: bookedProjectFields,
  projectProcess: { id: null, process: null },
} as const
const order = { id: null, note: null, number: null, contractNumber: null } as const

interface Source {
  /** Sorts the records in another order than the server can. */
  order?: (records: AnyRecord[]) => AnyRecord[]
  request: (userId: number) => AnyRequest
  /** The first lines of a tile. Customer and project are added automatically. */
  texts: (record: AnyRecord) => [title: unknown, line?: unknown]
  /** Returns the company if it is not in `businessPartner`. */
  partnerOf?: (record: AnyRecord) => AnyRecord | null | undefined
  /** Returns the last line of the tile. */
  last?: (record: AnyRecord) => unknown
  /** Whether hours can be booked on the record itself. */
  isAssignable?: boolean
}

const is = (path: string, value: unknown): DataFilterItem => ({ [path]: { $eq: value } })
const isOpenFor = (status: string, editor: string, userId: number): DataFilterItem => ({
  $and: [{ [status]: { $nin: ['ERLEDIGT', 'ZURUECKGESTELLT'] } }, is(editor, userId)],
})

export const sources: Record<Exclude<TemplateCategory, 'last'>, Source> = {
  task: {
    request: (userId) => ({
      untyped: true,
      entity: 'task',
      data: { ...assigned, title: null },
      filter: [is('user.id', userId), is('status', 'OFFEN')],
      sort: [{ field: 'date', direction: 'DESCENDING' }],
    }),
    texts: ({ title }) => [title],
  },
  contract: {
    request: (userId) => ({
      untyped: true,
      entity: 'contract',
      data: {
        ...order,
        project: bookedProjectFields,
        projectProcess: assigned.projectProcess,
        businessPartnerContactCombined: { businessPartner: assigned.businessPartner },
      },
      filter: [is('isClosed', false), is('user2Id', userId)],
      sort: [{ field: 'contractDate', direction: 'DESCENDING' }],
    }),
    texts: ({ note, contractNumber }) => [note, contractNumber],
    partnerOf: ({ businessPartnerContactCombined }) => businessPartnerContactCombined?.businessPartner,
    isAssignable: true,
  },
  appointment: {
    request: (userId) => ({
      untyped: true,
      entity: 'appointment',
      data: { ...assigned, ...periodFields, title: null },
      // Hours are booked for what has begun, or begins today.
      filter: [is('user.id', userId), { startDate: { $lte: DateTime.now().endOf('day').toISO() } }],
      sort: [{ field: 'startDate', direction: 'DESCENDING' }],
    }),
    order: begunFirst,
    texts: (appointment) => {
      const { title, startDate, endDate, isWholeDay } = fixWholeDayAppointmentDates(appointment)
      return [title, formatDateTime(startDate, 'PERIOD', { periodEnd: endDate, isWholeDay })]
    },
  },
  ticket: {
    request: (userId) => ({
      untyped: true,
      entity: 'ticket',
      data: { ...assigned, number: null, title: null, ticketKind: { id: null, name: null }, contract: order },
      filter: [{ $or: [isOpenFor('status1', 'editor1.id', userId), isOpenFor('status2', 'editor2.id', userId)] }],
      sort: [{ field: 'followUpDate', direction: 'DESCENDING' }],
    }),
    texts: ({ title, number }) => [title, number],
    last: ({ ticketKind }) => ticketKind?.name,
    isAssignable: true,
  },
}

/** The latest appointment that has begun comes first, and those of later today last. */
function begunFirst(appointments: AnyRecord[]) {
  const hasBegun = ({ startDate }: AnyRecord) => DateTime.fromISO(startDate) <= DateTime.now()
  return [...appointments.filter(hasBegun), ...appointments.filter((one) => !hasBegun(one)).reverse()]
}

const words = (value: unknown) => (value === null || value === undefined ? undefined : String(value))

/**
 * Makes a template for display and storage. Suppliers only appear in its text, because hours are booked on customers.
 */
export function templateOf(category: Exclude<TemplateCategory, 'last'>, record: AnyRecord): TimeTrackingTemplate {
  const { texts, partnerOf, last, isAssignable } = sources[category]
  const [title, line] = texts(record)
  const linked = partnerOf ? partnerOf(record) : record.businessPartner
  const { project = null, projectProcess = null } = record
  const [subtitle1, subtitle2, subtitle3, subtitle4] = [
    ...(line === undefined ? [] : [line]),
    linked?.data?.name,
    project?.name,
    last?.(record),
  ].map(words)
  return {
    title: words(title) ?? '',
    subtitle1,
    subtitle2,
    subtitle3,
    subtitle4,
    toApply: {
      project,
      projectProcess,
      businessPartner: linked?.businessPartnerType === 'KUNDE' ? linked.data : null,
      ...(isAssignable && { [category]: record }),
    },
  }
}

/** The presets of a new entry. */
export function presetsOfTemplate({ toApply }: TimeTrackingTemplate) {
  const { businessPartner, ...others } = toApply ?? {}
  return { ...others, customer: businessPartner }
}

/** Adds a template to the history: newest first, without duplicates, at most `count`. */
export function withTemplate(
  history: readonly TimeTrackingTemplate[],
  template: TimeTrackingTemplate,
  count: number,
): TimeTrackingTemplate[] {
  const keyOf = ({ title, subtitle1, subtitle2, toApply }: TimeTrackingTemplate) =>
    JSON.stringify([title, subtitle1, subtitle2, Object.values(toApply ?? {}).map((record) => record?.id)])
  return [template, ...history.filter((one) => keyOf(one) !== keyOf(template))].slice(0, count)
}
