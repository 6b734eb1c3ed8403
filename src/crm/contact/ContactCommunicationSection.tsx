import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { contactFields } from './contactFields.ts'
import { EmailSuggestionField } from './EmailSuggestionField.tsx'

const { Field } = fieldsOf(contactFields)

/** Open on phones, too, because users mostly look up contacts there in order to call. */
export const ContactCommunicationSection = () => (
  <FormSection title="MASK.COMMUNICATION" columns={3}>
    <EmailSuggestionField />
    <Field name="phoneNumber" label="INPUTS.PHONE_AND_EXTENSION_NUMBERS" inputMode="tel" />
    <Field name="mobileNumber" label="INPUTS.MOBILE" inputMode="tel" />
    <Field name="faxNumber" label="INPUTS.FAX" inputMode="tel" />
    <Field name="phoneNumber2" label="INPUTS.ADDITIONAL" inputMode="tel" />
    <Field name="phoneNumber3" label="INPUTS.ADDITIONAL" inputMode="tel" />
  </FormSection>
)
