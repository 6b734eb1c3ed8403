import { useWatch } from 'react-hook-form'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'
import { CityPicker } from '../../pickers/CityPicker.tsx'
import { CountryPicker } from '../../pickers/CountryPicker.tsx'
import { PostalCodePicker } from '../standInPickers.tsx'

const { Field, PickerField } = fieldsOf<'contact'>()

export const ContactPrivateTab = () => (
  <>
    <PrivateAddressSection />
    <MaskSection title="MASK.PRIVATE_COMMUNICATION">
      <Field name="eMailPrivate" label="INPUTS.EMAIL" inputMode="email" />
      <Field name="phoneNumberPrivate" label="INPUTS.PHONE_AND_EXTENSION_NUMBERS" inputMode="tel" />
      <Field name="mobileNumberPrivate" label="INPUTS.MOBILE" inputMode="tel" />
      <Field name="faxPrivate" label="INPUTS.FAX" inputMode="tel" />
    </MaskSection>
  </>
)

function PrivateAddressSection() {
  const postalCode = useWatch({ name: 'postalCode' }) || undefined
  return (
    <MaskSection title="MASK.PRIVATE_ADDRESS">
      <Field name="street" label="INPUTS.STREET_HOUSE_NUMBER" />
      <PickerField
        name="postalCode"
        label="INPUTS.POSTAL_CODE"
        layout="half"
        empty={null}
        picker={<PostalCodePicker />}
        text={(code) => code}
        toItem={(code) => code && { id: code, postalCode: code }}
        fromItem={(item) => item.postalCode}
      />
      <PickerField
        name="country"
        label="INPUTS.COUNTRY"
        layout="half"
        empty={null}
        picker={<CountryPicker />}
        text={(country) => country}
        toItem={(country) => country && { shortName: country }}
        fromItem={(country) => country.shortName}
      />
      <PickerField
        name="city"
        label="INPUTS.LOCATION"
        empty={null}
        picker={<CityPicker postalCodeFilter={postalCode} />}
        text={(city) => city}
        toItem={(city) => city && { id: city, city }}
        fromItem={(item) => item.city}
      />
    </MaskSection>
  )
}
