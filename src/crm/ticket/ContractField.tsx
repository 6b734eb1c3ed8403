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

/** The order or the service contract of the chosen company that the ticket is about. */
export function ContractField() {
  const [id, type] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  return id ? (
    <DocumentPickerField
      // Customers and suppliers are numbered separately.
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
