import type { AnyRecord } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import text from '../ui/look/text.module.css'
import type { BusinessPartnerEntity } from './BusinessPartnerPicker.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

interface Props extends PickerProps {
  entity: BusinessPartnerEntity
  entityId: number
}

export function BankAccountPicker({ entity, entityId, ...picker }: Props) {
  const loaded = useDataProvider({
    untyped: true,
    entity,
    data: { id: null, bankDetailsList: [{ id: null, name: null, iban: null }] },
    filter: [{ id: { $eq: entityId } }],
  })
  return (
    <ListPicker
      layout="advanced"
      filterBy={['name', 'iban']}
      sortBy="name"
      renderItemContent={({ name, iban }) => (
        <>
          <span title={name}>{name}</span>
          <span className={text.muted} title={iban}>
            {iban}
          </span>
        </>
      )}
      {...picker}
      fixedDataSet={{ ...loaded, data: loaded.data[0]?.bankDetailsList ?? [] }}
    />
  )
}

export const bankAccountText = (bank: AnyRecord | null | undefined) =>
  bank && [bank.name, bank.iban].filter(Boolean).join(' | ')
