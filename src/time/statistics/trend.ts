import { formatNumber } from '../../i18n/numbers.ts'

/** A change in percent as text, whether it is good, and the rotation of an upward arrow in degrees. */
export function trendOf(change: number | string | null | undefined) {
  // The server sends "Infinity" if the earlier figure was 0.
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
