import { findText, useLanguage } from '../i18n/texts.ts'
import { FixedDataPicker, type PickerProps } from './FixedDataPicker.tsx'

interface Props extends PickerProps {
  values: readonly string[]
  /** The texts of the values are called like this, a dot and the value. */
  texts: string
}

/** The values of an enumeration under their translated names. */
export function EnumPicker({ values, texts, ...picker }: Props) {
  useLanguage()
  return <FixedDataPicker {...picker} dataSet={values.map((id) => ({ id, name: findText(`${texts}.${id}`) ?? id }))} />
}
