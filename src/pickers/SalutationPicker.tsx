import { useDataProvider } from '../data/useDataProvider.ts'
import { ListPicker, type PickerProps } from './ListPicker.tsx'

const fields = { id: null, name: null, standardletterSalutation: null, nameOrFirstName: null } as const

export function SalutationPicker(props: PickerProps) {
  const { data } = useDataProvider({ entity: 'salutation', data: fields })
  return (
    <ListPicker
      {...props}
      clearable={false}
      entity="salutation"
      data={fields}
      filterBy={['name', 'standardletterSalutation']}
      fixedDataSet={{ data }}
      renderItemContent={({ name, standardletterSalutation }) => (
        <span>{[name, standardletterSalutation].filter(Boolean).join(' / ')}</span>
      )}
    />
  )
}
