import { type TextKey, useT } from '../i18n/texts.ts'
import { NumberInput, type NumberInputProps } from '../ui/NumberInput.tsx'
import { useMaskController } from './binding.tsx'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskNumberInput = withMaskLock(NumberInput)

export interface NumberFieldProps extends Omit<NumberInputProps, 'name' | 'label' | 'value' | 'onChange'> {
  name: string
  label: TextKey
  layout?: FieldLayout
  /** What an emptied field holds. */
  empty?: number | null
}

/** A number as people write it; the form holds the number. */
export function NumberField({ name, label, layout, empty = null, ...input }: NumberFieldProps) {
  const t = useT()
  const { onChange, ...field } = useMaskController({ name }).field
  return (
    <MaskNumberInput
      {...input}
      {...field}
      className={layoutClass(layout)}
      label={t(label)}
      onChange={(number) => onChange(number ?? empty)}
    />
  )
}
