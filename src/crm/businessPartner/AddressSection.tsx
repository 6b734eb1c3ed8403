import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'

const { Field } = fieldsOf<'customer' | 'supplier'>()

export function BusinessPartnerAddressSection() {
  return (
    <MaskSection title="MASK.ADDRESS_DATA">
      <Field name="firm1" label="INPUTS.FIRM" layout="tall" multiline />
      <Field name="street" label="INPUTS.STREET_HOUSE_NUMBER" />
      <Field name="postalCode" label="INPUTS.POSTAL_CODE" layout="half" />
      <Field name="country" label="INPUTS.COUNTRY" layout="half" />
      <Field name="city" label="INPUTS.LOCATION" />
      <Field name="name" label="COMMON.SHORT_NAME" layout="wide" />
    </MaskSection>
  )
}
