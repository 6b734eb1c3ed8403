import type { AnyRecord } from '../../data/request.ts'

/** Somebody to whom a mail goes. The server finds the person by the id: "KundeAp_12", "Benutzer_3", "Email_" + address. */
export interface MailRecipient {
  id: string
  mailAddress: string
  /** The person or company behind the address, as far as it is known. */
  contact?: AnyRecord | null
}

const partnerKind = (type: unknown) => (type === 'KUNDE' ? 'Kunde' : 'Lieferant')

/** To whom a mail about a record goes; empty or undefined where nobody there has an address. */
export function getDefaultMailRecipients(record: AnyRecord): MailRecipient[] | undefined {
  const { contact, businessPartner, businessPartnerType = businessPartner?.businessPartnerType } = record
  const partner: AnyRecord | null | undefined = businessPartner?.data
  const mainContact = partner?.mainContact

  const person = (one: AnyRecord): MailRecipient[] =>
    one.eMail
      ? [
          {
            id: `${partnerKind(one.businessPartnerType ?? businessPartnerType)}Ap_${one.id}`,
            mailAddress: one.eMail,
            contact: one,
          },
        ]
      : []
  const company = (): MailRecipient[] | undefined =>
    partner?.eMail && partner.id
      ? [
          {
            id: `${partner.__typename ?? partnerKind(businessPartnerType)}_${partner.id}`,
            mailAddress: partner.eMail,
            contact: partner,
          },
        ]
      : undefined

  if (contact?.eMail) return person(contact)
  if (contact) return company() ?? (mainContact ? person(mainContact) : undefined)
  return mainContact ? person(mainContact) : company()
}
