import { defineForm, type FormDefinition } from '../../masks/record/form.ts'
import { generalTerms } from '../../pickers/PaymentKindPicker.tsx'
import { additionalAddressEffects, additionalAddressLinks } from './additionalAddresses.ts'
import { BusinessPartnerContactsTab } from './BusinessPartnerContactsTab.tsx'
import { BusinessPartnerErpTab } from './BusinessPartnerErpTab.tsx'
import { BusinessPartnerGeneralTab } from './BusinessPartnerGeneralTab.tsx'
import { BusinessPartnerRelationsTab } from './BusinessPartnerRelationsTab.tsx'
import { customerFields, supplierFields } from './businessPartnerFields.ts'
import { DefaultErpTextsTab } from './DefaultErpTextsTab.tsx'
import { useCustomerDefaults, useSupplierDefaults } from './defaults.ts'
import { nameEffects, partnerGreeting, shortName } from './names.ts'
import { listsOfPartner } from './relations.ts'
import { useConfirmDuplicates } from './useConfirmDuplicates.tsx'

const common = {
  startsIn: 'firm1',
  read: (record) => (record.paymentId === 0 ? { ...record, paymentKind: generalTerms() } : record),
  idLinks: {
    salutation: { to: 'salutationId' },
    taxGroup: { to: 'taxGroupId' },
    currency: { to: 'currencyId', empty: 0 },
    priceGroup: { to: 'priceGroupId', empty: 0 },
    language: { to: 'languageId', empty: 0 },
    group: { to: 'groupId', empty: 0 },
    ...additionalAddressLinks,
  },
  effects: {
    ...nameEffects,
    paymentKind: (kind) => ({
      paymentId: kind?.id ?? 0,
      paymentDeadline: kind?.paymentTarget ?? 0,
      skonto: kind?.skonto1Percent ?? 0,
      skonto2: kind?.skonto2Percent ?? 0,
      skontoDurationDays: kind?.skonto1DurationDays ?? 0,
      skonto2DurationDays: kind?.skonto2DurationDays ?? 0,
    }),
    ...additionalAddressEffects,
  },
  presets: ({ __typename, ...given }) =>
    Object.fromEntries(Object.entries(given).filter(([, value]) => value !== null)),
  complete: (values) => ({
    ...values,
    name: values.name ?? shortName(values),
    letterSalutation: values.letterSalutation ?? partnerGreeting(values),
  }),
  relations: listsOfPartner,
  useConfirmCreate: useConfirmDuplicates,
  tabs: [
    { value: 'general', label: 'MASK.GENERAL', content: BusinessPartnerGeneralTab },
    { value: 'departments', label: 'MASK.DEPARTMENTS' },
    {
      value: 'contact',
      label: 'MASK.CONTACT_PERSON',
      content: BusinessPartnerContactsTab,
      isShown: ({ isPrivateCustomer }) => !isPrivateCustomer,
    },
    { value: 'erp', label: 'MASK.ERP', content: BusinessPartnerErpTab },
    { value: 'text', label: 'MASK.TEXT', content: DefaultErpTextsTab },
    { value: 'relations', label: 'MASK.RELATIONS', content: BusinessPartnerRelationsTab },
    { value: 'attachments', label: 'MASK.ATTACHMENTS' },
    'history',
  ],
} satisfies Partial<FormDefinition<'customer' | 'supplier'>>

export const customerForm = defineForm({
  ...common,
  entity: 'customer',
  fields: customerFields,
  useDefaults: useCustomerDefaults,
  idLinks: {
    ...common.idLinks,
    tour: { to: 'tourId', empty: 0 },
    partialInvoiceLogic: { to: 'partialInvoiceLogicId', empty: 0 },
  },
  effects: {
    ...common.effects,
    // The commissioner is always a supplier, which the server stores as type 1.
    commisionar: (supplier) => ({
      representativeId: supplier?.id ?? 0,
      representativeSdObjMemberId: supplier?.id ?? 0,
      representativeSdObjType: 1,
    }),
  },
})

export const supplierForm = defineForm({
  ...common,
  entity: 'supplier',
  fields: supplierFields,
  useDefaults: useSupplierDefaults,
  effects: {
    ...common.effects,
    defaultAccount: (account) => ({ standardAccount: account?.number ?? 0 }),
  },
})
