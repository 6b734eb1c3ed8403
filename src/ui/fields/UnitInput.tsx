import css from './field.module.css'
import { LabeledInput, type LabeledInputProps } from './LabeledInput.tsx'

export interface UnitInputProps extends Omit<LabeledInputProps, 'classes' | 'endAdornment'> {
  /** For example "%" or a currency sign. */
  unit?: string
}

export function UnitInput({ unit, ...input }: UnitInputProps) {
  return <LabeledInput {...input} classes={{ input: css.figures }} endAdornment={unit && <UnitLabel unit={unit} />} />
}

const UnitLabel = ({ unit }: { unit: string }) => <span>{unit}</span>
