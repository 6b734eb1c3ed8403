import { useDataProvider } from '../data/useDataProvider.ts'
import { ListPicker, type PickerProps } from './ListPicker.tsx'

const fields = { id: null, name: null } as const

/** The languages in which business partners are written to. */
export function LanguagePicker(props: PickerProps) {
  const { data } = useDataProvider({ operationName: 'GetBaseDataLanguages', entity: 'baseDataLanguage', data: fields })
  return (
    <ListPicker
      {...props}
      entity="baseDataLanguage"
      data={fields}
      filterBy="name"
      fixedDataSet={{ data }}
      renderItemContent={({ name }) => <span>{name}</span>}
    />
  )
}
