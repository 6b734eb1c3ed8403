import { useState } from 'react'
import { formatNumber } from '../i18n/numbers.ts'
import { UnitInput, type UnitInputProps } from './UnitInput.tsx'

/** Shows whole amounts, "1.234,-", until somebody changes them. */
export function AmountInput({ value, onFocus, onBlur, ...input }: UnitInputProps) {
  const [focused, setFocused] = useState(false)
  return (
    <UnitInput
      {...input}
      type="text"
      inputMode="decimal"
      value={focused ? value : wholeAmount(value)}
      onFocus={(event) => {
        setFocused(true)
        onFocus?.(event)
      }}
      onBlur={(event) => {
        setFocused(false)
        onBlur?.(event)
      }}
    />
  )
}

/** What is no number stays as it was typed. */
function wholeAmount(value: UnitInputProps['value']) {
  if (value === undefined || value === null || value === '' || Number.isNaN(Number(value))) return value ?? ''
  return formatNumber(Number(value)).replace(/,.*/, ',-')
}
