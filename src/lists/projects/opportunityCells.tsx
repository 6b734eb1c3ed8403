import { TrendingDown, TrendingUp } from 'lucide-react'
import { currencyLabel, formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import type { CellProps } from '../../tables/columns.ts'
import css from './opportunityCells.module.css'

export function TendencyCell({ value, row }: CellProps<string>) {
  const t = useT()
  if (value === 'UP') return <TrendingUp className={css.tendency} size={18} color="var(--success)" />
  if (value === 'DOWN') return <TrendingDown className={css.tendency} size={18} color="var(--error)" />
  return row.original.isGrouped ? t('COMMON.BLANK') : null
}

const colourOf = (percent: number) => (percent < 50 ? 'var(--error)' : percent < 75 ? 'var(--alert)' : 'var(--success)')

export function ProgressCell({ value }: CellProps<number | null>) {
  const percent = Math.min(100, Math.max(0, value ?? 0))
  return (
    <span className={css.track} title={`${percent} %`}>
      <span className={css.bar} style={{ width: `${percent}%`, background: colourOf(percent) }} />
    </span>
  )
}

/** The value multiplied by the probability. The server sorts and filters by its own figure. */
export function RatedValueCell({ row }: CellProps) {
  const { value, probabilityPercent, currency } = row.original
  const rated = (value ?? 0) * ((probabilityPercent ?? 100) / 100)
  return `${formatNumber(rated)} ${currencyLabel(currency)}`
}
