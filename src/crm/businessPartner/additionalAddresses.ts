import type { FormDefinition } from '../../masks/form.ts'
import { mainContactOf } from '../../masks/linkedRecords.ts'

type Rules = Pick<FormDefinition<'customer' | 'supplier'>, 'idLinks' | 'effects'>

/** What the additional addresses of a business partner are for. The server's own names do not say it. */
export const additionalAddresses = { invoice: 'additionalAddress1', delivery: 'additionalAddress2' } as const

export const additionalAddressLinks = {
  'additionalAddress1.businessPartner': {
    to: 'additionalAddress1Id',
    empty: 0,
    type: { to: 'additionalAddress1Type', empty: 'KUNDE' },
  },
  'additionalAddress1.contact': { to: 'additionalAddressContact1Id', empty: 0 },
  'additionalAddress2.businessPartner': {
    to: 'additionalAddress2Id',
    empty: 0,
    type: { to: 'additionalAddress2Type', empty: 'KUNDE' },
  },
  'additionalAddress2.contact': { to: 'additionalAddressContact2Id', empty: 0 },
} as const satisfies Rules['idLinks']

export const additionalAddressEffects = {
  'additionalAddress1.businessPartner': (partner) => ({ 'additionalAddress1.contact': mainContactOf(partner) }),
  'additionalAddress2.businessPartner': (partner) => ({ 'additionalAddress2.contact': mainContactOf(partner) }),
} satisfies Rules['effects']
