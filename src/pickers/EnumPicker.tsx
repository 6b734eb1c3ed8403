import { useLanguage } from '../i18n/texts.ts'
import { type EnumerationName, enumerations, enumerationText } from './enumerations.tsx'
import { FixedDataPicker, type PickerProps } from './FixedDataPicker.tsx'

interface Props extends PickerProps {
  of: EnumerationName
  /** Limits the offered values. */
  only?: readonly (string | number)[]
}

export function EnumPicker({ of, only, ...picker }: Props) {
  const language = useLanguage()
  const { values, isSortedByText, mark } = enumerations[of]
  const offered = values
    .filter((value) => !only || only.includes(value))
    .map((id) => ({ id, name: enumerationText(of, id) }))
  if (isSortedByText) offered.sort((a, b) => a.name.localeCompare(b.name, language))
  return (
    <FixedDataPicker
      renderItemContent={({ id, name }) => (
        <>
          {mark?.(id)}
          <span title={name}>{name}</span>
        </>
      )}
      {...picker}
      dataSet={offered}
    />
  )
}
