import { useState } from 'react'
import { applyNumberFormat, formatNumberInput, parseLocalizedNumber } from '../i18n/numbers.ts'
import { UnitInput, type UnitInputProps } from './UnitInput.tsx'

interface Props extends Omit<UnitInputProps, 'value' | 'defaultValue' | 'onChange'> {
  value?: number | null
  /** Hears the number that is shown, and null when the field is empty. */
  onChange?: (value: number | null) => void
  maximumFractionDigits?: number
  minimumFractionDigits?: number
}

/** A number in German notation, put in order while it is typed: "1.234,5". */
export function NumberInput({
  value,
  onChange,
  onBlur,
  maximumFractionDigits = 2,
  minimumFractionDigits = 0,
  ...field
}: Props) {
  const digits = { maximumFractionDigits, minimumFractionDigits }
  const [draft, setDraft] = useState<string>()
  return (
    <UnitInput
      {...field}
      inputMode={maximumFractionDigits ? 'decimal' : 'numeric'}
      autoComplete="off"
      value={draft ?? formatNumberInput(value, { ...digits, isFinished: true }) ?? ''}
      onChange={({ currentTarget }) => {
        const text = applyNumberFormat(currentTarget, digits) ?? ''
        setDraft(text)
        onChange?.(/\d/.test(text) ? parseLocalizedNumber(text) : null)
      }}
      onBlur={(event) => {
        setDraft(undefined)
        onBlur?.(event)
      }}
    />
  )
}
