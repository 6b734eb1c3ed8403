/*
 * Renders the private address and the private communication data of a contact, bound by name to
 * the form's values. The address section watches the postal code, so the city picker gets a new
 * filter whenever that field changes.
 */
import { useWatch } from 'react-hook-form'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { CityPicker } from '../../pickers/CityPicker.tsx'
import { contactFields } from './contactFields.ts'

const { Field, CityPickerField, CountryPickerField, PostalCodePickerField } = fieldsOf(contactFields)

export const ContactPrivateTab = () => (
  <>
    <PrivateAddressSection />
    <FormSection title="MASK.PRIVATE_COMMUNICATION">
      <Field name="eMailPrivate" label="INPUTS.EMAIL" inputMode="email" />
      <Field name="phoneNumberPrivate" label="INPUTS.PHONE_AND_EXTENSION_NUMBERS" inputMode="tel" />
      <Field name="mobileNumberPrivate" label="INPUTS.MOBILE" inputMode="tel" />
      <Field name="faxPrivate" label="INPUTS.FAX" inputMode="tel" />
    </FormSection>
  </>
)

function PrivateAddressSection() {
  // A cleared or missing postal code becomes undefined, so the city picker receives no filter
  // instead of an empty one.
  const postalCode = useWatch({ name: 'postalCode' }) || undefined
  return (
    <FormSection title="MASK.PRIVATE_ADDRESS">
      <Field name="street" label="INPUTS.STREET_HOUSE_NUMBER" />
      <PostalCodePickerField name="postalCode" layout="half" />
      <CityPickerField name="city" layout="half" picker={<CityPicker canWriteValue postalCodeFilter={postalCode} />} />
      <CountryPickerField name="country" />
    </FormSection>
  )
}
