import { useState } from 'react'
import { useFormContext, useFormState, useWatch } from 'react-hook-form'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { CityPicker } from '../../pickers/CityPicker.tsx'
import { birthDateSections } from '../../ui/fields/dateSections.ts'
import { partnerFields } from './businessPartnerFields.ts'
import { CompanyField } from './CompanyField.tsx'
import { useFoundCity } from './useFoundCity.ts'

const { Field, ChoiceField, CityPickerField, CountryPickerField, DateField, SalutationPickerField } =
  fieldsOf(partnerFields)

/** Addresses in English-speaking countries need more lines above the city. */
const TALL = { gridRow: 'span 2', minHeight: '7rem' }

export function BusinessPartnerAddressSection() {
  const isPrivate = !!useWatch({ name: 'isPrivateCustomer' })
  const hasContacts = useWatch({ name: 'contactList', compute: (contacts) => !!contacts?.length })
  const { defaultValues: stored } = useFormState()
  // The user can always return to the stored choice.
  const isExcluded = hasContacts && !stored?.isPrivateCustomer
  const [englishSpeaking, setEnglishSpeaking] = useState<string>()
  const country = useWatch({ name: 'country' })
  const anglosaxon = !!country && country === englishSpeaking
  const { getValues } = useFormContext()
  // A field of one line would join the lines of a stored address.
  const [hasLines] = useState(() => /\n/.test(getValues('street') ?? ''))
  const isTall = anglosaxon || hasLines
  const [postalCode, findCity] = useFoundCity('city', 'postalCode')
  const postalCodeField = <Field name="postalCode" label="INPUTS.POSTAL_CODE" layout="half" onBlur={findCity} />
  return (
    <>
      <FormSection title="MASK.ADDRESS_DATA">
        <ChoiceField
          name="isPrivateCustomer"
          label="MASK.ADDRESS_DATA"
          choices={[
            { value: false, label: 'MASK.COMPANY_ADDRESS' },
            { value: true, label: 'COMMON.PRIVATE_ADDRESS', objection: isExcluded && 'MASK.PRIVATE_ADDRESS_EXCLUDED' },
          ]}
        />
        {isPrivate ? (
          <>
            <Field name="firm2" label="INPUTS.NAME" />
            <Field name="firm1" label="INPUTS.LAST_NAME" />
          </>
        ) : (
          <CompanyField />
        )}
        <Field
          name="street"
          label="INPUTS.STREET_HOUSE_NUMBER"
          layout="wide"
          multiline={isTall}
          style={isTall ? TALL : undefined}
        />
        {!anglosaxon && postalCodeField}
        <CityPickerField
          name="city"
          layout="half"
          picker={<CityPicker canWriteValue postalCodeFilter={postalCode} />}
        />
        {anglosaxon && postalCodeField}
        {isPrivate && (
          <>
            <SalutationPickerField name="salutation" />
            <Field name="titleExtension" label="INPUTS.TITLE_EXTENSION" />
            <DateField dateSections={birthDateSections} name="birthdayDate" label="INPUTS.BIRTH_DATE" />
            <Field name="letterSalutation" label="INPUTS.LETTER_SALUTATION" />
          </>
        )}
        <Field name="name" label="COMMON.SHORT_NAME" layout="wide" />
        <CountryPickerField
          name="country"
          layout="half"
          empty=""
          fromItem={({ shortName, anglosaxon }) => {
            setEnglishSpeaking(anglosaxon ? shortName : undefined)
            return shortName
          }}
        />
      </FormSection>
      <PostOfficeBoxSection />
    </>
  )
}

function PostOfficeBoxSection() {
  const [, findCity] = useFoundCity('postOfficeBoxLocation', 'postOfficeBoxPostalCode', { onlyCity: true })
  return (
    <FormSection title="INPUTS.POST_OFFICE_BOX" closed>
      <Field name="postOfficeBox" label="INPUTS.POST_OFFICE_BOX" />
      <Field name="postOfficeBoxPostalCode" label="INPUTS.POST_CODE_OF_POST_OFFICE_BOX" onBlur={findCity} />
      <Field name="postOfficeBoxLocation" label="INPUTS.POST_OFFICE_BOX_LOCATION" />
    </FormSection>
  )
}
