import type { DataFilter } from '../../data/request.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'

const kinds = {
  customer: { type: 'KUNDE', contactType: 'KUNDENANSPRECHPARTNER', customFields: 'contact:customer' },
  supplier: { type: 'LIEFERANT', contactType: 'LIEFERANTENANSPRECHPARTNER', customFields: 'contact:supplier' },
} as const

/** The business partner of a contact, with the values that depend on its type. */
export type ContactPartner = { entity: keyof typeof kinds; id: number } & (typeof kinds)[keyof typeof kinds]

export function partnerOf(template: MaskProps['template']): ContactPartner | undefined {
  const { entity, id = '' } = template ?? {}
  const number = Number.parseInt(String(id), 10)
  if ((entity !== 'customer' && entity !== 'supplier') || Number.isNaN(number)) return undefined
  return { entity, id: number, ...kinds[entity] }
}

/** Filters the contacts of a partner. */
export const contactsOf = ({ type, id }: ContactPartner) =>
  [{ businessPartnerType: { $eq: type } }, { businessPartnerId: { $eq: id } }] as const satisfies DataFilter
