import { useWatch } from 'react-hook-form'
import type { TextKey } from '../../i18n/texts.ts'
import { BusinessPartnerPickerField, partnerText } from '../../masks/BusinessPartnerPickerField.tsx'
import { ContactPickerField } from '../../masks/ContactPickerField.tsx'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { businessPartnerEntity } from '../../pickers/BusinessPartnerPicker.tsx'
import { additionalAddresses } from './additionalAddresses.ts'

interface Props {
  purpose: keyof typeof additionalAddresses
  label: TextKey
}

/** Another business partner who gets the bills or the goods, and whom they are for. */
export function AdditionalAddressFields({ purpose, label }: Props) {
  const name = additionalAddresses[purpose]
  const { businessPartner: partner } = useWatch({ name }) ?? {}
  const entity = partner?.businessPartnerType === 'LIEFERANT' ? 'supplier' : 'customer'
  return (
    <>
      <BusinessPartnerPickerField
        name={name}
        label={label}
        layout="wide"
        text={(address) => partnerText(address?.businessPartner?.data)}
        toItem={(address) => address?.businessPartner?.data}
        fromItem={(record) => ({
          businessPartner: {
            businessPartnerType: ObjectTypeByEntity[businessPartnerEntity(record)],
            id: record.id,
            data: record,
          },
          contact: record.mainContact ?? null,
        })}
      />
      {!!partner?.id && (
        <ContactPickerField name={`${name}.contact`} layout="wide" partner={{ entity, id: partner.id }} />
      )}
    </>
  )
}
