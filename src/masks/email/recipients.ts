import type { AnyRecord } from '../../data/request.ts'

/** Somebody to whom a mail goes. The server finds the person by the id: "KundeAp_12", "Benutzer_3", "Email_" + address. */
export interface MailRecipient {
  id: string
  mailAddress: string
  /** The person or company behind the address, as far as it is known. */
  contact?: AnyRecord | null
}

const serverType = (type: unknown) => (type === 'KUNDE' ? 'Kunde' : 'Lieferant')

/** A person at a customer or a supplier. */
export const recipientOf = (contact: AnyRecord, type: unknown): MailRecipient => ({
  id: `${serverType(contact.businessPartnerType ?? type)}Ap_${contact.id}`,
  mailAddress: contact.eMail,
  contact,
})

/** To whom a mail about a record goes; empty or undefined where nobody there has an address. */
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
