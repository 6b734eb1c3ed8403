import { formatNumber } from '../../i18n/numbers.ts'
import type { CellProps } from '../../tables/columns.ts'

/** Prices can have up to five decimals. */
export const PriceCell = ({ value }: CellProps) =>
  value === null || value === undefined || value === '' ? null : formatNumber(value, { minimum: 2, maximum: 5 })

export const DiscountCell = ({ value }: CellProps) =>
  Number(value) ? `${formatNumber(value, { minimum: 0 })} %` : null
