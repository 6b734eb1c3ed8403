import { useWatch } from 'react-hook-form'
import { DocumentPickerField } from '../../masks/fields/DocumentPickerField.tsx'
import { recordKinds } from '../../model/kinds.ts'

const kinds = [
  { ...recordKinds.contract, name: 'contract', entity: 'contract', label: 'COMMON.CONTRACT' },
  { ...recordKinds.deliveryNote, name: 'deliveryNote', entity: 'deliveryNote', label: 'COMMON.DELIVERYNOTE' },
] as const

/** Selects the open order or delivery note of the company that the appointment is about. */
export function ContractDeliveryNotePickerField() {
  const [id, type] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  return id ? (
    <DocumentPickerField
      layout="wide"
      kinds={kinds}
      label="COMMON.CONTRACT_DELIVERYNOTE"
      prefilter={[
        { 'businessPartnerContactCombined.businessPartner.id': { $eq: id } },
        // Customers and suppliers can have the same id.
        { businessPartnerType: { $eq: type } },
        { isClosed: { $eq: 0 } },
      ]}
    />
  ) : null
}
