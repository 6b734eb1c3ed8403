import { useWatch } from 'react-hook-form'
import { DocumentPickerField } from '../../masks/DocumentPickerField.tsx'
import { ticketFields } from './ticketFields.ts'

const kinds = [
  {
    name: 'contract',
    entity: 'contract',
    label: 'COMMON.CONTRACT',
    number: 'contractNumber',
    date: 'contractDate',
    data: { positionList: ticketFields.contract.positionList },
  },
  {
    name: 'serviceContract',
    entity: 'serviceContract',
    label: 'COMMON.SERVICECONTRACT',
    number: 'serviceContractNumber',
    date: 'creationDate',
  },
] as const

/** The order or the service contract of the chosen company that the ticket is about. */
export function ContractField() {
  const id = useWatch({ name: 'businessPartnerId' })
  return id ? (
    <DocumentPickerField
      kinds={kinds}
      label="COMMON.CONTRACT_ABO_CONTRACT"
      prefilter={[{ 'businessPartnerContactCombined.businessPartner.id': { $eq: id } }]}
    />
  ) : null
}
