import { useWatch } from 'react-hook-form'
import { DocumentPickerField } from '../../masks/fields/DocumentPickerField.tsx'

const kinds = [
  { name: 'contract', entity: 'contract', label: 'COMMON.CONTRACT', number: 'contractNumber', date: 'contractDate' },
  { name: 'deliveryNote', entity: 'deliveryNote', label: 'COMMON.DELIVERYNOTE', number: 'number', date: 'date' },
] as const

/** Selects the open order or delivery note of the company that the appointment is about. */
export function ContractDeliveryNotePickerField() {
  const [id, type] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  return id ? (
    <DocumentPickerField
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
