import type { useReadRecords } from '../../data/readRecords.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import { bareAddress, freeAddressRecipient, withoutName } from './storedRecipients.ts'

const partner = { id: null, name: null, mainContactId: null, website: null } as const

/** The fields that are needed to assign a mail to its recipient. */
export const recipientFields = {
  user: { id: null, displayName: null },
  customer: partner,
  supplier: partner,
  contact: {
    id: null,
    displayName: null,
    eMail: null,
    businessPartnerType: null,
    businessPartner: { id: null, data: { customer: partner, supplier: partner } },
  },
} as const

/** Finds the records of plain addresses. Colleagues take precedence over contacts, and contacts over companies. */
export async function identify(recipients: MailRecipient[], read: ReturnType<typeof useReadRecords>) {
  if (!recipients.length) return recipients
  const isOneOfThem = { eMail: { $in: recipients.map(({ mailAddress }) => withoutName(mailAddress)) } }
  const find = async (prefix: string, entity: keyof typeof recipientFields, type?: string) => {
    const filter = [isOneOfThem, ...(type ? [{ businessPartnerType: { $eq: type } }] : [])]
    const data = { ...recipientFields[entity], eMail: null }
    const found = await read({ untyped: true, entity, data, filter }).catch(() => [])
    return found.map(
      (contact) => [bareAddress(contact.eMail ?? ''), { id: `${prefix}_${contact.id}`, contact }] as const,
    )
  }
  const found = await Promise.all([
    find('Benutzer', 'user'),
    find('KundeAp', 'contact', 'KUNDE'),
    find('LieferantAp', 'contact', 'LIEFERANT'),
    find('Kunde', 'customer'),
    find('Lieferant', 'supplier'),
  ])
  // If several records have the same address, the first one counts.
  const known = new Map(found.flat().reverse())
  return recipients.map(({ mailAddress }) => ({
    ...freeAddressRecipient(mailAddress),
    ...known.get(bareAddress(mailAddress)),
  }))
}
