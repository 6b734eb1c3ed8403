import type { AnyRecord } from '../../data/request.ts'

/**
 * The recipient of a mail. The server identifies it by the id: "KundeAp_12", "Benutzer_3" or "Email_" with the address.
 */
export interface MailRecipient {
  id: string
  mailAddress: string
  /** The person or company with this address, if known. */
  contact?: AnyRecord | null
}

const serverType = (type: unknown) => (type === 'KUNDE' ? 'Kunde' : 'Lieferant')

/** A contact of a customer or supplier as a recipient. */
export const recipientOf = (contact: AnyRecord, type: unknown): MailRecipient => ({
  id: `${serverType(contact.businessPartnerType ?? type)}Ap_${contact.id}`,
  mailAddress: contact.eMail,
  contact,
})

/** The recipients of a mail about a record. Empty or undefined if no address is known. */
export function getDefaultMailRecipients(record: AnyRecord): MailRecipient[] | undefined {
  const { contact, businessPartner, businessPartnerType = businessPartner?.businessPartnerType } = record
  const partner: AnyRecord | null | undefined = businessPartner?.data
  const mainContact = partner?.mainContact

  const person = (one: AnyRecord) => (one.eMail ? [recipientOf(one, businessPartnerType)] : [])
  const company = () =>
    partner?.eMail && partner.id
      ? [
          {
            id: `${partner.__typename ?? serverType(businessPartnerType)}_${partner.id}`,
            mailAddress: partner.eMail,
            contact: partner,
          },
        ]
      : undefined

  if (contact?.eMail) return person(contact)
  if (contact) return company() ?? (mainContact ? person(mainContact) : undefined)
  return mainContact ? person(mainContact) : company()
}
