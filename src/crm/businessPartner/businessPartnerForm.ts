import { defineForm } from '../../masks/form.ts'
import { BusinessPartnerGeneralTab } from './GeneralTab.tsx'
import { letterSalutation, shortName } from './names.ts'

export const customerForm = defineForm({
  entity: 'customer',
  fields: {
    id: null,
    name: null,
    firm1: null,
    firm2: null,
    firm3: null,
    street: null,
    postalCode: null,
    city: null,
    country: null,
    isPrivateCustomer: null,
  },
  effects: {
    firm1: (...change) => ({ ...shortName(...change), ...letterSalutation(...change) }),
    firm2: shortName,
    city: shortName,
    titleExtension: letterSalutation,
  },
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: BusinessPartnerGeneralTab }],
})
