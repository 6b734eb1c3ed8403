import { defineForm } from '../../masks/form.ts'
import { categoryChanges } from '../categories.ts'
import { ContactFrame } from './ContactFrame.tsx'
import { ContactGeneralTab } from './ContactGeneralTab.tsx'
import { ContactPrivateTab } from './ContactPrivateTab.tsx'
import { partnerOf } from './partner.ts'
import { useContactDefaults } from './useContactDefaults.ts'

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
    displayName: null,
    serialLetterLock: null,
  },
  subTitle: ({ firstName, name }) => [firstName, name].filter(Boolean).join(' '),
  useDefaults: useContactDefaults,
  idLinks: { salutation: { to: 'salutationId' }, department: { to: 'departmentId', empty: 0 } },

  // Contacts of customers and of suppliers are numbered separately.
  filter: ({ template }) => [{ businessPartnerType: { $eq: partnerOf(template)!.type } }],
  objectType: ({ template }) => partnerOf(template)!.contactType,
  customFieldsOf: ({ template }) => partnerOf(template)!.customFields,

  input: ({ birthdayDate, ...input }, { mask }) => ({
    ...input,
    businessPartnerType: partnerOf(mask.template)!.type,
    // An emptied date must be said to go; a new record has none to lose.
    ...((birthdayDate || (mask.isEditMode && birthdayDate !== undefined)) && { birthdayDate: birthdayDate || null }),
  }),
  relations: ({ values, stored }) => ({
    categoryMarks: categoryChanges(values.categoryAssignmentList, stored.categoryAssignmentList),
  }),
  tabs: [
    { value: 'general', label: 'MASK.GENERAL', content: ContactGeneralTab },
    { value: 'private', label: 'MASK.PR', content: ContactPrivateTab },
  ],
  Frame: ContactFrame,
})
