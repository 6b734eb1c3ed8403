import { NumberInput, type NumberInputProps } from '../../ui/fields/NumberInput.tsx'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { useMaskController } from './binding.tsx'
import { type Label, useLabel } from './label.ts'

export const MaskNumberInput = withMaskLock(NumberInput)

export interface NumberFieldProps extends Omit<NumberInputProps, 'name' | 'label' | 'value' | 'onChange'> {
  name: string
  label: Label
  layout?: FieldLayout
  /** The value of an empty field. */
  empty?: number | null
  /** The factor from the stored to the shown value: 8 if days are stored and hours shown. */
  perStored?: number
}

/** A number in German notation. The value in the form is a number. */
export function NumberField({ name, label, layout = 'half', empty = null, perStored = 1, ...input }: NumberFieldProps) {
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
