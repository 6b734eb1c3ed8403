import { useDataProvider } from '../data/useDataProvider.ts'
import { ListPicker, type ListPickerProps } from './ListPicker.tsx'

const fields = { id: null, name: null } as const

/** The languages in which business partners are written to. */
export function LanguagePicker(props: Pick<ListPickerProps, 'value' | 'onChange' | 'onClose'>) {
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
