import { NumberInput, type NumberInputProps } from '../ui/NumberInput.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'
import { type FieldLayout, layoutClass } from './MaskGrid.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskNumberInput = withMaskLock(NumberInput)

export interface NumberFieldProps extends Omit<NumberInputProps, 'name' | 'label' | 'value' | 'onChange'> {
  name: string
  label: Label
  layout?: FieldLayout
  /** What an emptied field holds. */
  empty?: number | null
  /** How much of what people read makes one of what is stored: 8 where days are stored and hours shown. */
  perStored?: number
}

/** A number as people write it; the form holds the number. */
export function NumberField({ name, label, layout, empty = null, perStored = 1, ...input }: NumberFieldProps) {
  const { value, onChange, ...field } = useMaskController({ name }).field
  return (
    <MaskNumberInput
      {...input}
      {...field}
      className={layoutClass(layout)}
      label={useLabel(label)}
      value={typeof value === 'number' ? value * perStored : value}
      onChange={(number) => onChange(typeof number === 'number' ? number / perStored : empty)}
    />
  )
}
