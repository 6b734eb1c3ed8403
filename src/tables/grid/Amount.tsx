import { formatNumber, getCurrencySymbol } from '../../i18n/numbers.ts'
import { valueAt } from '../../lib/paths.ts'
import type { TableRecord } from '../columns.ts'
import css from './cells.module.css'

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
  /** Writes the unit into the margin, so that the digits stand below those of amounts without a unit. */
  hangsUnit?: boolean
  currency?: string
}

/** An amount with its unit. 0 is left empty except in the header of a group. */
export function Amount({
  value,
  record,
  cellParams = {},
  currency = '€',
  hideUnit = false,
  hangsUnit = false,
  minimumFractionDigits = 2,
  maximumFractionDigits = 2,
  className = '',
  onEdit,
}: CurrencyProps) {
  const { currencyField, courseField } = cellParams
  // If each record has its own currency, a sum over several records has no unit.
  const unit = currencyField ? (valueAt(record, String(currencyField)) as string | undefined) : currency
  const factor = record && courseField ? toNumber(valueAt(record, String(courseField))) : 1
  const amount = toNumber(value) * factor
  if (!amount && !record?.isGrouped) return null
  const sign = !hideUnit && !cellParams.hideUnit && unit && getCurrencySymbol(unit)
  const behind = sign && `\u00a0${sign}`
  return (
    <span className={`${css.amount} ${className}`} onClick={onEdit}>
      {formatNumber(amount, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })}
      {/* The margin has room for "€", not for "CHF". */}
      {hangsUnit && sign && sign.length === 1 ? <span className={css.hanging}>{behind}</span> : behind}
    </span>
  )
}

/** Parses amounts, which may be strings with a comma or a point. */
export const toNumber = (value: unknown) => Number.parseFloat(String(value ?? 0).replace(',', '.')) || 0
