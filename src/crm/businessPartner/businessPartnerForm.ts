import type { FieldEffect } from '../../masks/fieldEffects.ts'
import { defineForm, type FormDefinition } from '../../masks/form.ts'
import { additionalAddressEffects } from './additionalAddresses.ts'
import { BusinessPartnerContactsTab } from './BusinessPartnerContactsTab.tsx'
import { BusinessPartnerErpTab } from './BusinessPartnerErpTab.tsx'
import { BusinessPartnerGeneralTab } from './BusinessPartnerGeneralTab.tsx'
import { BusinessPartnerRelationsTab } from './BusinessPartnerRelationsTab.tsx'
import { DefaultErpTextsTab } from './DefaultErpTextsTab.tsx'
import { useCustomerDefaults, useSupplierDefaults } from './defaults.ts'
import { joinedNames, letterSalutation, shortName } from './names.ts'
import { bankAndCategoryChanges } from './relations.ts'
import { useConfirmDuplicates } from './useConfirmDuplicates.tsx'

const additionalAddress = {
  contact: { id: null, name: null, firstName: null, displayName: null },
  businessPartner: {
    businessPartnerType: null,
    id: null,
    data: { customer: { id: null, name: null, website: null }, supplier: { id: null, name: null, website: null } },
  },
} as const

/** What customers and suppliers have in common. */
const fields = {
  id: null,
  letterSalutation: null,
  titleExtension: null,
  birthdayDate: null,
  firm1: null,
  firm2: null,
  firm3: null,
  isPrivateCustomer: null,
  street: null,
  city: null,
  country: null,
  name: null,
  number: null,
  externalNumber: null,
  eMail: null,
  eMail2: null,
  website: null,
  phoneNumber: null,
  phoneNumber2: null,
  faxNumber: null,
  mobileNumber: null,
  note: null,
  postalCode: null,
  postOfficeBox: null,
  postOfficeBoxPostalCode: null,
  postOfficeBoxLocation: null,
  creditLimit: null,
  skonto: null,
  skonto2: null,
  dontConsiderIntrastat: null,
  skontoDurationDays: null,
  skonto2DurationDays: null,
  dontSumUpDTAN: null,
  paymentDeadline: null,
  dunningTolerance: null,
  isGrossInvoice: null,
  representativeId: null,
  representativeSdObjType: null,
  representativeSdObjMemberId: null,
  paymentId: null,
  vatId: null,
  commission: null,
  deactivateERPReleaseRequirement: null,
  additionalAddress1Id: null,
  additionalAddress1Type: null,
  additionalAddressContact1Id: null,
  additionalAddress2Id: null,
  additionalAddress2Type: null,
  additionalAddressContact2Id: null,
  languageId: null,
  groupId: null,
  standardAccount: null,
  tax: null,
  currencyId: null,
  firmSign: null,
  salutation: { id: null, name: null, standardletterSalutation: null },
  priceGroup: { name: null, id: null, isGrossPrice: null },
  currency: { name: null, id: null },
  taxGroup: { id: null, name: null },
  paymentKind: { id: null, longtext: null, note: null },
  language: { name: null, id: null },
  group: { id: null, name: null },
  additionalAddress1: additionalAddress,
  additionalAddress2: additionalAddress,
  bankDetailsList: [
    {
      id: null,
      bic: null,
      accountNumber: null,
      accountOwner: null,
      iban: null,
      mandateReferenceNumber: null,
      mandateDate: null,
      name: null,
      bankSortCode: null,
      businessPartnerId: null,
      businessPartnerType: null,
      isMainBank: null,
      ledgerAccountId: null,
      sepaCreditorId: null,
    },
  ],
  categoryAssignmentList: [{ id: null, categoryId: null, categoryName: null, categoryKindName: null }],
  contactList: [{ id: null }],
  defaultErpTexts: [{ id: null, sdObjMemberCode: null, sdObjType: null, text: null, textType: null }],
} as const

const common = {
  idLinks: {
    salutation: { to: 'salutationId' },
    taxGroup: { to: 'taxGroupId' },
    currency: { to: 'currencyId', empty: 0 },
    priceGroup: { to: 'priceGroupId', empty: 0 },
    language: { to: 'languageId', empty: 0 },
    group: { to: 'groupId', empty: 0 },
  },
  effects: {
    firm1: joinedNames,
    firm2: shortName,
    city: shortName,
    titleExtension: letterSalutation,
    salutation: letterSalutation,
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
  relations: bankAndCategoryChanges,
  useConfirmCreate: useConfirmDuplicates,
  tabs: [
    { value: 'general', label: 'MASK.GENERAL', content: BusinessPartnerGeneralTab },
    { value: 'departments', label: 'MASK.DEPARTMENTS' },
    {
      value: 'contact',
      label: 'COMMON.CONTACTS',
      content: BusinessPartnerContactsTab,
      isShown: ({ isPrivateCustomer }) => !isPrivateCustomer,
    },
    { value: 'erp', label: 'MASK.ERP', content: BusinessPartnerErpTab },
    { value: 'text', label: 'MASK.TEXT', content: DefaultErpTextsTab },
    { value: 'relations', label: 'MASK.RELATIONS', content: BusinessPartnerRelationsTab },
    { value: 'attachments', label: 'MASK.ATTACHMENTS' },
  ],
} satisfies Partial<FormDefinition<'customer' | 'supplier'>>

export const customerForm = defineForm({
  ...common,
  entity: 'customer',
  fields: {
    ...fields,
    deliveryKindId: null,
    deliveryKind: { id: null, text: null },
    commisionar: { id: null, name: null },
    eInvoiceFormat: null,
    invoiceForm: null,
    dunningBlock: null,
    invoiceEMailAddress: null,
    discount2: null,
    discountProposal: null,
    partialInvoiceLogicId: null,
    partialInvoiceLogic: { id: null, name: null, longtext: null },
    tour: { id: null, name: null },
    customerIndividualPriceList: [
      {
        id: null,
        articleId: null,
        article: { id: null, name: null },
        articleNumber: null,
        comment: null,
        netPrice: null,
      },
    ],
  },
  useDefaults: useCustomerDefaults,
  idLinks: {
    ...common.idLinks,
    tour: { to: 'tourId', empty: 0 },
    deliveryKind: { to: 'deliveryKindId', empty: 0 },
    partialInvoiceLogic: { to: 'partialInvoiceLogicId', empty: 0 },
  },
  effects: {
    ...common.effects,
    // A commissioner is always a supplier.
    commisionar: (supplier) => ({
      representativeId: supplier?.id ?? 0,
      representativeSdObjMemberId: supplier?.id ?? 0,
      representativeSdObjType: 1,
    }),
  },
})

/** The server gives a supplier only the id of his delivery kind: the picked record is in the form alone. */
const pickedDeliveryKind: Record<string, FieldEffect<'supplier'>> = {
  deliveryKind: (kind) => ({ deliveryKindId: kind?.id ?? 0 }),
}

export const supplierForm = defineForm({
  ...common,
  entity: 'supplier',
  fields: {
    ...fields,
    defaultAccount: { number: null, id: null, name: null },
    purchasePriceList: [
      {
        id: null,
        articleNumber: null,
        discount: null,
        listPrice: null,
        purchasePrice: null,
        validFromDate: null,
        supplierId: null,
        articleId: null,
      },
    ],
  },
  useDefaults: useSupplierDefaults,
  effects: {
    ...common.effects,
    ...pickedDeliveryKind,
    defaultAccount: (account) => ({ standardAccount: account?.number ?? 0 }),
  },
})
