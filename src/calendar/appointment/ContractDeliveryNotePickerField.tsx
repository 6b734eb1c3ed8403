import { useWatch } from 'react-hook-form'
import { DocumentPickerField } from '../../masks/fields/DocumentPickerField.tsx'
import { recordKinds } from '../../model/kinds.ts'

const kinds = [
  { ...recordKinds.contract, name: 'contract', entity: 'contract', label: 'COMMON.CONTRACT' },
  { ...recordKinds.deliveryNote, name: 'deliveryNote', entity: 'deliveryNote', label: 'COMMON.DELIVERYNOTE' },
] as const

/** The order or the delivery note that the appointment is about: an open one of the chosen company. */
export function ContractDeliveryNotePickerField() {
  const [id, type] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  return id ? (
    <DocumentPickerField
      kinds={kinds}
      label="COMMON.CONTRACT_DELIVERYNOTE"
      prefilter={[
        { 'businessPartnerContactCombined.businessPartner.id': { $eq: id } },
        // Customers and suppliers are numbered separately.
        { businessPartnerType: { $eq: type } },
        { isClosed: { $eq: 0 } },
      ]}
    />
  ) : null
}
