import type { AnyRecord } from '../data/request.ts'
import { t } from '../i18n/texts.ts'
import { isEqual } from '../lib/equal.ts'
import { shorten } from '../lib/text.ts'
import type { FormValues } from '../masks/record/values.ts'

/** The server's kinds of people and resources that can be invited. */
export type ContactKind =
  | 'BENUTZER'
  | 'MITARBEITER'
  | 'RESSOURCE'
  | 'KUNDE'
  | 'LIEFERANT'
  | 'KUNDENANSPRECHPARTNER'
  | 'LIEFERANTENANSPRECHPARTNER'

/** An attendee or a resource. Exactly one of user, ressource, contact and businessPartner is set. */
export interface AppointmentAttendee {
  /** Only stored attendees have an id. */
  id?: number
  userId?: number | null
  user?: AnyRecord | null
  ressource?: AnyRecord | null
  contact?: AnyRecord | null
  contactId?: number | null
  businessPartner?: { data?: AnyRecord | null } | null
  businessPartnerId?: number | null
  businessPartnerType?: string | null
}

/** The fields that forms load of each attendee. */
const person = {
  id: null,
  displayName: null,
  firstName: null,
  lastName: null,
  eMail: null,
  userKind: null,
  loginName: null,
} as const
const company = { id: null, name: null, eMail: null, website: null } as const
const companies = { customer: company, supplier: company } as const
export const attendingContactFields = {
  id: null,
  displayName: null,
  firstName: null,
  name: null,
  eMail: null,
  businessPartnerType: null,
  businessPartnerId: null,
  businessPartner: { id: null, data: companies },
} as const
export const attendeeFields = {
  id: null,
  userId: null,
  contactId: null,
  businessPartnerType: null,
  businessPartnerId: null,
  user: person,
  ressource: person,
  contact: attendingContactFields,
  businessPartner: { id: null, data: companies },
} as const
/** The fields of a search result. */
export const foundFields = {
  id: null,
  contactKind: null,
  data: {
    user: { ...person, hasLeft: null },
    customer: company,
    supplier: company,
    contact: { ...attendingContactFields, layedOff: null },
  },
} as const

export const isResource = ({ ressource }: AppointmentAttendee) => !!ressource

export const attendeeOfUser = (user: AnyRecord): AppointmentAttendee =>
  user.userKind === 'RESSOURCE' ? { ressource: user, userId: user.id } : { user, userId: user.id }

export const attendeeOfContact = (contact: AnyRecord): AppointmentAttendee => ({
  contact,
  contactId: contact.id,
  businessPartnerType: contact.businessPartnerType,
  businessPartnerId: contact.businessPartnerId,
})

/** Converts a search result to an attendee; undefined for kinds that cannot be invited. */
export function attendeeFromContactUnion({ contactKind, data }: AnyRecord): AppointmentAttendee | undefined {
  switch (contactKind) {
    case 'BENUTZER':
    case 'MITARBEITER':
    case 'RESSOURCE':
      return attendeeOfUser(data)
    case 'KUNDENANSPRECHPARTNER':
    case 'LIEFERANTENANSPRECHPARTNER':
      return attendeeOfContact(data)
    case 'KUNDE':
    case 'LIEFERANT':
      return { businessPartner: { data }, businessPartnerId: data.id, businessPartnerType: contactKind }
    default:
      console.error(`Unknown contactKind "${contactKind}"`)
      return undefined
  }
}

/** Identifies an attendee. A search result and a stored attendee have the same key. */
export function attendeeKey(attendee: AppointmentAttendee) {
  const userId = attendee.userId || (attendee.user ?? attendee.ressource)?.id
  if (userId) return `user ${userId}`
  const { type, id } = companyOfAttendee(attendee)
  return `${type} ${id} ${attendee.contactId || attendee.contact?.id || ''}`
}

/** Removes duplicates: someone can be invited both personally and as part of a group. */
export const dedupeAttendees = <A extends AppointmentAttendee>(attendees: readonly A[] | null | undefined): A[] => [
  ...new Map((attendees ?? []).map((attendee) => [attendeeKey(attendee), attendee])).values(),
]

/** The company that attends or that the contact belongs to. */
export const companyOfAttendee = ({
  businessPartnerType,
  businessPartnerId,
  businessPartner,
  contact,
}: AppointmentAttendee) => ({
  type: businessPartnerType ?? contact?.businessPartnerType,
  id: businessPartnerId || contact?.businessPartnerId || businessPartner?.data?.id,
  name: (contact?.businessPartner?.data ?? businessPartner?.data)?.name,
})

/** The last name comes first, because users search for it. */
export function attendeeName({ user, contact, ressource, businessPartner }: AppointmentAttendee): string {
  const person = user ?? contact
  const fullName = person && [person.lastName ?? person.name, person.firstName].filter(Boolean).join(' ')
  const { displayName, name, loginName }: AnyRecord = person ?? ressource ?? businessPartner?.data ?? {}
  // Deleted users stay attendees but have no name.
  return fullName || displayName || name || loginName || t('COMMON.UNKNOWN')
}

const labelWith = (companyLength: number, nameLength: number) => (attendee: AppointmentAttendee) => {
  const company = attendee.contact && companyOfAttendee(attendee).name
  return [...(company ? [shorten(company, companyLength)] : []), shorten(attendeeName(attendee), nameLength)].join(
    ' | ',
  )
}
/** "Schmidt Maschinenbau... | Meier Anna" */
export const attendeeLabel = labelWith(20, 25)
export const wholeAttendeeLabel = labelWith(Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY)

/** Sorts colleagues first, then the companies with their contacts, each by name. */
export function sortAppointmentAttendees(attendees: readonly AppointmentAttendee[]) {
  const keysOf = ({ user, ...attendee }: AppointmentAttendee) =>
    user
      ? ['', `${user.lastName ?? ''}${user.firstName ?? ''}`]
      : [companyOfAttendee(attendee).name ?? '', attendee.contact?.name ?? '']
  const compare = (a: string, b: string) => a.toLowerCase().localeCompare(b.toLowerCase())
  return attendees
    .map((attendee) => ({ attendee, keys: keysOf(attendee) }))
    .sort(
      (a, b) =>
        Number(!a.attendee.user) - Number(!b.attendee.user) ||
        compare(a.keys[0]!, b.keys[0]!) ||
        compare(a.keys[1]!, b.keys[1]!),
    )
    .map(({ attendee }) => attendee)
}

/** The changes to send: the new attendees and the ids of the removed entries. */
export function attendeeChanges(
  now: readonly AppointmentAttendee[] | null | undefined,
  stored: readonly AppointmentAttendee[] | null | undefined,
) {
  const kept = new Set(now?.map(({ id }) => id))
  const remove = stored?.flatMap(({ id }) => (id && !kept.has(id) ? [id] : [])) ?? []
  const add = now?.filter(({ id }) => !id) ?? []
  return add.length || remove.length ? { add, remove } : undefined
}

/** Adds the contact to the attendees. */
export function withContact({ contact, businessPartner, appointmentAttendeeList }: FormValues): AppointmentAttendee[] {
  const attendees: AppointmentAttendee[] = appointmentAttendeeList ?? []
  if (!contact) return attendees
  const guest = attendeeOfContact({
    ...contact,
    businessPartner,
    businessPartnerId: businessPartner?.data?.id,
    businessPartnerType: businessPartner?.businessPartnerType,
  })
  return attendees.some((attendee) => attendeeKey(attendee) === attendeeKey(guest)) ? attendees : [...attendees, guest]
}

/** Whether `withContact` has added the attendee. Contacts that the user has invited were loaded with other fields. */
export function isAddedFor(contact: AnyRecord | null | undefined, { contact: guest }: AppointmentAttendee) {
  const company = { businessPartner: null, businessPartnerId: null, businessPartnerType: null }
  return !!contact && !!guest && isEqual({ ...guest, ...company }, { ...contact, ...company })
}
