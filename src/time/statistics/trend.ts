import { formatNumber } from '../../i18n/numbers.ts'

/** How a change in percent reads, whether it is a good one, and by how many degrees an upward arrow is turned for it. */
export function trendOf(change: number | string | null | undefined) {
  // Where there was nothing before, the server writes "Infinity".
  const percent = Number(change ?? Number.NaN)
  if (Number.isNaN(percent)) return undefined
  const digits = Math.abs(percent) < 10 ? 1 : 0
  const text = Number.isFinite(percent)
    ? formatNumber(percent, { minimum: digits, maximum: digits })
    : percent > 0
      ? '∞'
      : '-∞'
  if (percent >= 1) return { text, tone: 'up', turn: percent >= 10 ? 0 : 45 }
  if (percent > -1) return { text, tone: 'even', turn: 90 }
  return { text, tone: 'down', turn: percent > -10 ? 135 : 180 }
}
