import type { FieldEffect } from '../../masks/fieldEffects.ts'

type Effect = FieldEffect<'customer' | 'supplier'>

/** What the additional addresses of a business partner are for. The server's own names do not say it. */
export const additionalAddresses = { invoice: 'additionalAddress1', delivery: 'additionalAddress2' } as const

export const additionalAddressEffects: Record<string, Effect> = {
  additionalAddress1: (address) => ({
    additionalAddress1Id: address?.businessPartner?.id ?? 0,
    additionalAddress1Type: address?.businessPartner?.businessPartnerType ?? 'KUNDE',
    additionalAddressContact1Id: address?.contact?.id ?? 0,
  }),
  additionalAddress2: (address) => ({
    additionalAddress2Id: address?.businessPartner?.id ?? 0,
    additionalAddress2Type: address?.businessPartner?.businessPartnerType ?? 'KUNDE',
    additionalAddressContact2Id: address?.contact?.id ?? 0,
  }),
}
