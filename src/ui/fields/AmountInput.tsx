import { formatNumber } from '../../i18n/numbers.ts'
import { NumberInput, type NumberInputProps } from './NumberInput.tsx'

interface Props extends Omit<NumberInputProps, 'value' | 'restingText'> {
  /** The server sends amounts as numbers or as strings such as "12.50". */
  value?: number | string | null
}

/** Returns for example "1.234,-". */
export const wholeAmount = (value: number | null | undefined) => formatNumber(value).replace(/,.*/, ',-')

/** Shows a rounded amount while the field does not have the focus. */
export function AmountInput({ value, ...field }: Props) {
  const amount = value === null || value === undefined || value === '' ? null : Number(value)
  return <NumberInput {...field} value={amount} restingText={wholeAmount(amount)} />
}
