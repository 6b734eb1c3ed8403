import type { MailAssignStatus } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import type { RecordOf } from '../../model/fields.ts'

export const namedFields = { id: null, name: null } as const
const person = { id: null, displayName: null } as const
const partner = { id: null, data: { customer: namedFields, supplier: namedFields } } as const
export const suggestedContactFields = { ...person, businessPartner: partner } as const

/** The result of filing a mail: its status and the e-mail record that the server has created. */
export const filedMailFields = {
  id: null,
  assignStatus: null,
  convertedMail: {
    id: null,
    subject: null,
    user: person,
    creatorUserId: null,
    insertTime: null,
    contact: suggestedContactFields,
    businessPartner: partner,
    project: namedFields,
  },
} as const

export const mailboxContentFields = {
  ...filedMailFields,
  title: null,
  body: null,
  from: null,
  to: null,
  cc: null,
  date: null,
  isRead: null,
  possibleSenders: { contact: suggestedContactFields, customer: namedFields, supplier: namedFields },
  possibleProjects: [{ ...namedFields, number: null, customer: namedFields }],
} as const

/** A mail in a linked mailbox. */
export type MailboxContent = Omit<RecordOf<'mailboxContent', typeof mailboxContentFields>, 'possibleSenders'> & {
  assignStatus: MailAssignStatus | null
  possibleSenders: Sender[] | null
}

/** A customer, a supplier or one of their contacts. `__typename` tells which. */
export type Sender = AnyRecord
export type MailProject = AnyRecord

export const isContactPerson = (sender: AnyRecord | null | undefined) => sender?.__typename === 'Ansprechpartner'
const isSupplier = (sender: AnyRecord | null | undefined) => sender?.__typename === 'Lieferant'
const isBusinessPartner = (sender: AnyRecord) => sender.__typename === 'Kunde' || isSupplier(sender)

/** The server's suggestions for the sender. Excludes colleagues, because mails cannot be filed under them. */
export const suggestedSenders = ({ possibleSenders }: Pick<MailboxContent, 'possibleSenders'>) =>
  possibleSenders?.filter((sender) => isContactPerson(sender) || isBusinessPartner(sender)) ?? []

/** The company of a sender. A sender can be a company, too. */
export const companyOf = (sender: Sender | null | undefined): AnyRecord | null =>
  (isContactPerson(sender) ? sender?.businessPartner?.data : sender) ?? null

export const companyType = (company: AnyRecord) => (isSupplier(company) ? 'LIEFERANT' : 'KUNDE')

export const assignedStatuses: MailAssignStatus[] = [
  'ALREADY_ASSIGNED',
  'ASSIGNED_TO_OBJECT',
  'ASSIGNED_TO_OBJECT_AND_MAIL',
]
export const isAssigned = ({ assignStatus }: Pick<MailboxContent, 'assignStatus'>) =>
  assignedStatuses.some((status) => status === assignStatus)
