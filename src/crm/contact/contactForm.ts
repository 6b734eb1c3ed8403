import { useDataProvider } from '../../data/useDataProvider.ts'
import { invariant } from '../../lib/invariant.ts'
import type { FieldEffect } from '../../masks/fieldEffects.ts'
import { defineForm } from '../../masks/form.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { ValuesOf } from '../../masks/values.ts'
import { categoryChanges } from '../categories.ts'
import { ContactGeneralTab } from './ContactGeneralTab.tsx'

type Contact = ValuesOf<'contact'>

/** "Sehr geehrte Frau Dr. Abt,"; some salutations go with the first name. */
const letterSalutation = ({ salutation, titleExtension, firstName, name, nameExtension }: Contact) => {
  const usesFirstName = salutation?.nameOrFirstName !== undefined && salutation?.nameOrFirstName !== true
  const parts = [salutation?.standardletterSalutation, titleExtension, usesFirstName ? firstName : name, nameExtension]
  return `${parts
    .filter(Boolean)
    .join(' ')
    .trim()
    .replace(/\s{2,}/g, ' ')},`
}
const composeSalutation: FieldEffect<'contact'> = (_value, _previous, { values }) => ({
  letterSalutation: letterSalutation(values),
})

export const contactForm = defineForm({
  entity: 'contact',
  fields: {
    id: null,
    salutation: { id: null, name: null, standardletterSalutation: null },
    salutationId: null,
    titleExtension: null,
    firstName: null,
    name: null,
    nameExtension: null,
    addressExtension: null,
    letterSalutation: null,
    birthdayDate: null,
    eMail: null,
    phoneNumber: null,
    mobileNumber: null,
    faxNumber: null,
    phoneNumber2: null,
    phoneNumber3: null,
    role: null,
    department: { id: null, name: null },
    departmentId: null,
    categoryAssignmentList: [{ id: null, categoryId: null, categoryKindName: null, categoryName: null }],
    note: null,
    isMainContact: null,
    showFunctionInAddress: null,
    showDepartmentInAddress: null,
    layedOff: null,
    street: null,
    postalCode: null,
    city: null,
    country: null,
    eMailPrivate: null,
    phoneNumberPrivate: null,
    mobileNumberPrivate: null,
    faxPrivate: null,
    businessPartnerType: null,
    businessPartnerId: null,
    businessPartner: { id: null, businessPartnerType: null },
    displayName: null,
    serialLetterLock: null,
  },
  subTitle: ({ firstName, name }) => [firstName, name].filter(Boolean).join(' '),

  // The ids of contacts count anew for customers and for suppliers.
  filter: (mask) => [{ businessPartnerType: { $eq: partnerOf(mask).type } }],
  objectType: (mask) => partnerOf(mask).contactType,
  customFieldsOf: (mask) => partnerOf(mask).customFields,

  useDefaults: useContactDefaults,
  idLinks: { salutation: { to: 'salutationId' }, department: { to: 'departmentId', empty: 0 } },
  effects: {
    salutation: composeSalutation,
    titleExtension: composeSalutation,
    firstName: composeSalutation,
    name: composeSalutation,
    nameExtension: composeSalutation,
  },

  input: ({ birthdayDate, ...input }, { mask, values }) => ({
    ...input,
    businessPartnerType: values.businessPartnerType,
    // An emptied date must be said to go; a new record has none to lose.
    ...((birthdayDate || (mask.isEditMode && birthdayDate !== undefined)) && { birthdayDate: birthdayDate || null }),
  }),
  relations: ({ values, stored }) => ({
    categoryMarks: categoryChanges(values.categoryAssignmentList, stored.categoryAssignmentList),
  }),

  tabs: [
    { value: 'general', label: 'MASK.GENERAL', content: ContactGeneralTab },
    { value: 'private', label: 'MASK.PR' },
  ],
})

const partners = {
  customer: { type: 'KUNDE', contactType: 'KUNDENANSPRECHPARTNER', customFields: 'contact:customer' },
  supplier: { type: 'LIEFERANT', contactType: 'LIEFERANTENANSPRECHPARTNER', customFields: 'contact:supplier' },
} as const

/** A contact always belongs to the customer or supplier from which its form was opened. */
function partnerOf({ template }: MaskConfig) {
  const partner = template?.id && partners[template.entity as keyof typeof partners]
  invariant(partner, 'The contacts overlay needs a reference to a businesspartner or will not work properly')
  return partner
}

function useContactDefaults(mask: MaskConfig): Contact {
  const { data: salutations } = useDataProvider(
    {
      entity: 'salutation',
      data: { id: null, name: null, standardletterSalutation: null, isMale: null, number: null, nameOrFirstName: null },
    },
    mask.isEditMode,
  )
  const [salutation] = salutations.filter(({ isMale }) => isMale).sort((a, b) => a.number - b.number)
  const partner = { id: Number(mask.template?.id), businessPartnerType: partnerOf(mask).type }
  return {
    businessPartner: partner,
    businessPartnerId: partner.id,
    businessPartnerType: partner.businessPartnerType,
    salutation,
    salutationId: salutation?.id,
    letterSalutation: letterSalutation({ salutation }),
  }
}
