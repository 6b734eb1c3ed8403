/*
 * Defines the contact form: its fields, tabs, defaults, greeting effects, check and the values
 * added on saving. Whatever depends on the partner's type, such as the record filter and the
 * custom fields, is derived from the template through `partnerOf`. The assertions there need a
 * template with a customer or supplier and a numeric id, which `ContactMask` checks before showing
 * the form.
 */
import { t } from '../../i18n/texts.ts'
import { defineForm } from '../../masks/record/form.ts'
import { categoryChanges } from '../categories.ts'
import { ContactFrame } from './ContactFrame.tsx'
import { ContactGeneralTab } from './ContactGeneralTab.tsx'
import { ContactPrivateTab } from './ContactPrivateTab.tsx'
import { contactFields } from './contactFields.ts'
import { contactGreeting, greetingEffects } from './greeting.ts'
import { partnerOf } from './partner.ts'
import { useContactDefaults } from './useContactDefaults.ts'

export const contactForm = defineForm({
  entity: 'contact',
  startsIn: 'firstName',
  fields: contactFields,
  subTitle: ({ firstName, name }) => [firstName, name].filter(Boolean).join(' '),
  useDefaults: useContactDefaults,
  // `??` composes a greeting only for null or undefined, so an existing text is kept, even an
  // empty one.
  complete: (values) => ({ ...values, letterSalutation: values.letterSalutation ?? contactGreeting(values) }),
  idLinks: { salutation: { to: 'salutationId' }, department: { to: 'departmentId', empty: 0 } },
  effects: greetingEffects,
  // One of the two names is enough: a first name alone passes, blanks alone do not. The error is
  // attached to `name`.
  check: ({ firstName, name }) => ({ name: !`${firstName ?? ''}${name ?? ''}`.trim() && t('ERROR.FIELD_REQUIRED') }),

  // Contacts of customers and suppliers can have the same id.
  filter: ({ template }) => [{ businessPartnerType: { $eq: partnerOf(template)!.type } }],
  objectType: ({ template }) => partnerOf(template)!.contactType,
  customFieldsOf: ({ template }) => partnerOf(template)!.customFields,

  input: (input, { mask }) => ({ ...input, businessPartnerType: partnerOf(mask.template)!.type }),
  relations: ({ values, stored }) => ({
    categoryMarks: categoryChanges(values.categoryAssignmentList, stored.categoryAssignmentList),
  }),
  tabs: [
    { value: 'general', label: 'MASK.GENERAL', content: ContactGeneralTab },
    { value: 'private', label: 'MASK.PR', content: ContactPrivateTab },
    'history',
  ],
  Frame: ContactFrame,
})
