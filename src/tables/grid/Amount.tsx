import { formatNumber, getCurrencySymbol } from '../../i18n/numbers.ts'
import { valueAt } from '../../lib/paths.ts'
import css from './cells.module.css'
import type { TableRecord } from './types.ts'

export interface AmountProps {
  minimumFractionDigits?: number
  maximumFractionDigits?: number
  className?: string
  onEdit?: () => void
}

export interface CurrencyProps extends AmountProps {
  value: number | string | null | undefined
  record?: TableRecord
  cellParams?: Record<string, string | boolean | undefined>
  hideUnit?: boolean
  currency?: string
}

/** An amount with its unit; nothing for 0, unless it is what a group has in common. */
export function Amount({
  value,
  record,
  cellParams = {},
  currency = '€',
  hideUnit = false,
  minimumFractionDigits = 2,
  maximumFractionDigits = 2,
  className = '',
  onEdit,
}: CurrencyProps) {
  const { currencyField, courseField } = cellParams
  // Where each record names its own currency, a sum of several has none.
  const unit = currencyField ? (valueAt(record, String(currencyField)) as string | undefined) : currency
  const factor = record && courseField ? toNumber(valueAt(record, String(courseField))) : 1
  const amount = toNumber(value) * factor
  if (!amount && !record?.isGrouped) return null
  return (
    <span className={`${css.amount} ${className}`} onClick={onEdit}>
      {formatNumber(amount, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })}
      {!hideUnit && !cellParams.hideUnit && unit && `\u00a0${getCurrencySymbol(unit)}`}
    </span>
  )
}

/** Amounts may arrive as texts, with either decimal sign. */
export const toNumber = (value: unknown) => Number.parseFloat(String(value ?? 0).replace(',', '.')) || 0
