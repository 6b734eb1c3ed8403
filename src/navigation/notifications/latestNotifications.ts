import { DateTime } from 'luxon'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { each } from '../../lib/each.ts'
import { documentKinds } from '../../model/documentKinds.ts'
import type { mentionedKinds } from '../../model/entities/history.ts'
import type { RecordOf } from '../../model/fields.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { hasRecord } from './unreadNotifications.ts'

const named = { id: null, name: null } as const
const partner = { id: null, data: { customer: named, supplier: named } } as const
const inFile = { id: null, businessPartner: partner, project: named } as const
const titled = { ...inFile, title: null } as const
const noted = { ...inFile, note: null } as const
const erpDocument = {
  id: null,
  note: null,
  project: named,
  businessPartnerContactCombined: { businessPartner: partner },
} as const

/** The kinds of records in which users can be mentioned, with the fields that identify them. */
const mentioned = {
  ticket: { ...titled, number: null },
  note: titled,
  task: titled,
  appointment: titled,
  checkList: titled,
  callMemo: titled,
  salesOpportunities: { ...inFile, name: null },
  productionContract: { ...inFile, name: null },
  visitationReport: noted,
  letter: noted,
  document: noted,
  eMail: { ...inFile, subject: null },
  ...each(documentKinds, erpDocument),
  inboundDeliveryNote: { id: null, note: null, project: named },
  inboundInvoice: { id: null, note: null, supplier: named, project: named },
  customer: named,
  supplier: named,
  project: { ...named, customer: named, supplier: named },
  article: { ...named, defaultSupplier: named },
} as const satisfies Record<(typeof mentionedKinds)[number], object>

const notification = {
  id: null,
  fromUser: { id: null, displayName: null },
  parentObjectCode: null,
  parentObjectId: null,
  parentObjectType: null,
  insertTime: null,
  updateTime: null,
  isRead: null,
  notificationType: null,
  object: {
    mention: {
      id: null,
      parentObjectType: null,
      parentObjectCode: null,
      parentObjectId: null,
      parentObject: mentioned,
    },
    saveSendMailJob: { id: null, senderMailAddress: null, createdMail: { ...inFile, subject: null } },
  },
} as const

export type Notification = RecordOf<'notification', typeof notification>

/** The user's notifications, newest first. Excludes mentions in deleted records. */
export function useNotifications({ pageSize }: { pageSize: number }) {
  const { data, ...list } = useDataProvider(
    {
      operationName: 'GetLatestNotifications',
      live: true,
      entity: 'notification',
      data: notification,
      sort: [{ field: 'insertTime', direction: 'DESCENDING' }],
    },
    pageSize,
  )
  const loaded = data.filter((one) => one !== null)
  return { ...list, loadedCount: loaded.length, data: loaded.filter(hasRecord).map(withTimeZone) }
}

const withTimeZone = (one: Notification): Notification => ({
  ...one,
  insertTime: asUtc(one.insertTime),
  updateTime: asUtc(one.updateTime),
})

/** The server sends UTC times without an offset. */
const asUtc = (time: string | null) => DateTime.fromISO(time ?? '', { zone: 'utc' }).toISO() ?? time

interface Named {
  id: number | string
  name: string
}

/** The record that a notification links to, with its details. */
export interface NotificationTarget {
  entity: EntityType
  title: string
  customer?: Named | null
  supplier?: Named | null
  project?: Named | null
}

/** The fields of all kinds. Each kind has only some of them. */
interface MentionedRecord {
  __typename?: string
  number?: string | number | null
  title?: string | null
  name?: string | null
  subject?: string | null
  note?: string | null
  businessPartner?: BusinessPartner | null
  businessPartnerContactCombined?: { businessPartner?: BusinessPartner | null } | null
  customer?: Named | null
  supplier?: Named | null
  defaultSupplier?: Named | null
  project?: Named | null
}
interface BusinessPartner {
  data?: (Named & { __typename?: string }) | null
}

const entitiesByType = new Map(
  Object.keys(mentioned).map((entity) => [
    entityDefinitions[entity as EntityType].remote.fragmentName,
    entity as EntityType,
  ]),
)

/** Undefined for an unknown kind of record. */
export function resolveMentionTarget(record: MentionedRecord | null | undefined): NotificationTarget | undefined {
  const entity = entitiesByType.get(record?.__typename ?? '')
  if (!record || !entity) return undefined
  const { number, title, name, subject, note, project } = record
  const partner = record.businessPartner?.data ?? record.businessPartnerContactCombined?.businessPartner?.data
  return {
    entity,
    title: entity === 'ticket' ? `${number} | ${title}` : (title ?? name ?? subject ?? note ?? ''),
    customer: partner ? ofType(partner, 'Kunde') : record.customer,
    supplier: partner ? ofType(partner, 'Lieferant') : (record.supplier ?? record.defaultSupplier),
    project,
  }
}

const ofType = (partner: NonNullable<BusinessPartner['data']>, type: string) =>
  partner.__typename === type ? partner : undefined

/** The record that a notification links to; undefined if it is unknown. */
export function notificationTarget({ notificationType, object }: Notification): NotificationTarget | undefined {
  if (notificationType === 'MENTION') return resolveMentionTarget((object as { parentObject?: object }).parentObject)
  if (notificationType !== 'FAILED_SAVE_SEND_MAIL_JOB') return undefined
  const { createdMail } = object as { createdMail?: MentionedRecord }
  return createdMail ? resolveMentionTarget({ ...createdMail, __typename: 'EMail' }) : undefined
}
