import { partnerRules } from '../../masks/record/linkedRecords.ts'

/** The purposes of the additional addresses, which the server's field names do not reveal. */
export const additionalAddresses = { invoice: 'additionalAddress1', delivery: 'additionalAddress2' } as const

const first = partnerRules<'customer' | 'supplier'>({
  partner: 'additionalAddress1.businessPartner',
  contact: 'additionalAddress1.contact',
  partnerId: 'additionalAddress1Id',
  contactId: 'additionalAddressContact1Id',
  partnerType: { to: 'additionalAddress1Type', empty: 'KUNDE' },
})
const second = partnerRules<'customer' | 'supplier'>({
  partner: 'additionalAddress2.businessPartner',
  contact: 'additionalAddress2.contact',
  partnerId: 'additionalAddress2Id',
  contactId: 'additionalAddressContact2Id',
  partnerType: { to: 'additionalAddress2Type', empty: 'KUNDE' },
})

export const additionalAddressLinks = { ...first.idLinks, ...second.idLinks }
export const additionalAddressEffects = { ...first.effects, ...second.effects }
