import type { TextKey } from '../../i18n/texts.ts'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { additionalAddresses } from './additionalAddresses.ts'
import { partnerFields } from './businessPartnerFields.ts'

const { BusinessPartnerPickerField, ContactPickerField } = fieldsOf(partnerFields)

interface Props {
  purpose: keyof typeof additionalAddresses
  label: TextKey
}

/** A further business partner and contact who receive the bills or goods. */
export function AdditionalAddressFields({ purpose, label }: Props) {
  const address = additionalAddresses[purpose]
  return (
    <>
      <BusinessPartnerPickerField name={`${address}.businessPartner`} label={label} layout="wide" />
      <ContactPickerField name={`${address}.contact`} partner={`${address}.businessPartner`} layout="wide" />
    </>
  )
}
