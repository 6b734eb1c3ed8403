import { useDataProvider } from '../../data/useDataProvider.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import type { EntityType } from '../../model/index.ts'
import type { LabeledInputProps } from '../../ui/fields/LabeledInput.tsx'
import { SuggestionInput } from './SuggestionInput.tsx'

interface Props extends Pick<LabeledInputProps, 'label' | 'error' | 'required'> {
  value?: string | null
  onChange: (text: string) => void
  onBlur?: () => void
  /** The records and the field that are searched for suggestions. */
  entity: EntityType
  field: string
}

/** A text field that suggests the values of this field in other records. */
export function ValueSuggestionInput({ entity, field, ...input }: Props) {
  const typed = input.value ?? ''
  const searched = useDebounced(typed, 200)
  const { data } = useDataProvider({
    untyped: true,
    entity,
    data: { [field]: null },
    filter: [{ [field]: { $eq: `${searched}%` } }, { [field]: { $ne: '' } }, { [field]: { $ne: ' ' } }],
    sort: [{ field, direction: 'ASCENDING' }],
    skip: !searched.trim(),
  })
  const options = searched.trim() ? [...new Set(data.flatMap((record) => record?.[field] ?? []))] : []
  return <SuggestionInput {...input} options={options} areFiltered />
}
