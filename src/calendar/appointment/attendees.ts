import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'

/** In how many ways the server knows somebody who can be invited. */
export type ContactKind =
  | 'BENUTZER'
  | 'MITARBEITER'
  | 'RESSOURCE'
  | 'KUNDE'
  | 'LIEFERANT'
  | 'KUNDENANSPRECHPARTNER'
  | 'LIEFERANTENANSPRECHPARTNER'

/** Who or what takes part: exactly one of user, ressource (a room or a thing), contact and businessPartner is filled. */
export interface AppointmentAttendee {
  /** Only a stored one has it. */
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

/** What forms load of each attendee. */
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
export const contactFields = {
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
  contact: contactFields,
  businessPartner: { id: null, data: companies },
} as const
/** What a search for people says of each. */
export const foundFields = {
  id: null,
  contactKind: null,
  data: {
    user: { ...person, hasLeft: null },
    customer: company,
    supplier: company,
    contact: { ...contactFields, layedOff: null },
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

/** What a search for people has found; nothing for a kind that cannot take part. */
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

/** The same person has the same key, whether a search has found him or a stored appointment names him. */
export function attendeeKey(attendee: AppointmentAttendee) {
  const userId = attendee.userId || (attendee.user ?? attendee.ressource)?.id
  if (userId) return `user ${userId}`
  const { type, id } = partnerOf(attendee)
  return `${type} ${id} ${attendee.contactId || attendee.contact?.id || ''}`
}

/** Everybody once, though he may have been invited in person and with others. */
export const dedupeAttendees = <A extends AppointmentAttendee>(attendees: readonly A[] | null | undefined): A[] => [
  ...new Map((attendees ?? []).map((attendee) => [attendeeKey(attendee), attendee])).values(),
]

/** The company that takes part, or sends somebody. */
export const partnerOf = ({
  businessPartnerType,
  businessPartnerId,
  businessPartner,
  contact,
}: AppointmentAttendee) => ({
  type: businessPartnerType ?? contact?.businessPartnerType,
  id: businessPartnerId || contact?.businessPartnerId || businessPartner?.data?.id,
  name: (contact?.businessPartner?.data ?? businessPartner?.data)?.name,
})

/** Of people the last name comes first: that is how they are looked for. */
export function attendeeName({ user, contact, ressource, businessPartner }: AppointmentAttendee): string {
  const person = user ?? contact
  const fullName = person && [person.lastName ?? person.name, person.firstName].filter(Boolean).join(' ')
  const { displayName, name, loginName }: AnyRecord = person ?? ressource ?? businessPartner?.data ?? {}
  // Who was deleted still takes part, without a name.
  return fullName || displayName || name || loginName || t('COMMON.UNKNOWN')
}

const cut = (text: string, length: number) => (text.length > length ? `${text.slice(0, length)}...` : text)

/** "Schmidt Maschinenbau... | Meier Anna" */
export function attendeeLabel(attendee: AppointmentAttendee) {
  const company = attendee.contact && partnerOf(attendee).name
  return [...(company ? [cut(company, 20)] : []), cut(attendeeName(attendee), 25)].join(' | ')
}

/** Colleagues first, then company by company, each by name. */
export function sortAppointmentAttendees(attendees: readonly AppointmentAttendee[]) {
  const keysOf = ({ user, ...attendee }: AppointmentAttendee) =>
    user
      ? ['', `${user.lastName ?? ''}${user.firstName ?? ''}`]
      : [partnerOf(attendee).name ?? '', attendee.contact?.name ?? '']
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

/** Who has to be told to the server: everybody new, and the entries of those who no longer take part. */
export function attendeeChanges(
  now: readonly AppointmentAttendee[] | null | undefined,
  stored: readonly AppointmentAttendee[] | null | undefined,
) {
  const kept = new Set(now?.map(({ id }) => id))
  const remove = stored?.flatMap(({ id }) => (id && !kept.has(id) ? [id] : [])) ?? []
  const add = now?.filter(({ id }) => !id) ?? []
  return add.length || remove.length ? { add, remove } : undefined
}
