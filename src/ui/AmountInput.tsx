import { formatNumber } from '../i18n/numbers.ts'
import { NumberInput, type NumberInputProps } from './NumberInput.tsx'

interface Props extends Omit<NumberInputProps, 'value' | 'restingText'> {
  /** The server sends amounts as numbers or as texts such as "12.50". */
  value?: number | string | null
}

/** Shows whole amounts, "1.234,-", until somebody changes them. */
export function AmountInput({ value, ...field }: Props) {
  const amount = value === null || value === undefined || value === '' ? null : Number(value)
  return <NumberInput {...field} value={amount} restingText={formatNumber(amount).replace(/,.*/, ',-')} />
}
