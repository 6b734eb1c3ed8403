import { useWatch } from 'react-hook-form'
import { DocumentPickerField } from '../../masks/fields/DocumentPickerField.tsx'
import { recordKinds } from '../../model/kinds.ts'
import { ticketFields } from './ticketFields.ts'

const contract = {
  ...recordKinds.contract,
  name: 'contract',
  entity: 'contract',
  label: 'COMMON.CONTRACT',
  data: { positionList: ticketFields.contract.positionList },
} as const
const serviceContract = {
  name: 'serviceContract',
  entity: 'serviceContract',
  label: 'COMMON.SERVICECONTRACT',
  number: 'serviceContractNumber',
  date: 'creationDate',
  data: { businessPartnerContactCombined: { businessPartner: { id: null, businessPartnerType: null } } },
} as const

/** The order or service contract that the ticket is about. Offers those of the chosen company. */
export function ContractField() {
  const [id, type] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  return id ? (
    <DocumentPickerField
      // The type is checked because customers and suppliers can have the same id.
      kinds={[
        { ...contract, prefilter: [{ businessPartnerType: { $eq: type } }] },
        {
          ...serviceContract,
          isOffered: ({ businessPartnerContactCombined: address }) =>
            address?.businessPartner?.businessPartnerType === type,
        },
      ]}
      label="COMMON.CONTRACT_ABO_CONTRACT"
      prefilter={[{ 'businessPartnerContactCombined.businessPartner.id': { $eq: id } }]}
    />
  ) : null
}
