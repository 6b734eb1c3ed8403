import { remember } from '../lib/remember.ts'
import { textOf } from './texts.ts'

const formats = new Map<string, Intl.NumberFormat>()

/** Caches the formats: creating one costs a hundred times as much as using it, and lists use one in every cell. */
function numberFormat(locale: string, minimumFractionDigits = 0, maximumFractionDigits = 3) {
  const key = `${locale} ${minimumFractionDigits} ${maximumFractionDigits}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.NumberFormat(locale, { minimumFractionDigits, maximumFractionDigits, signDisplay: 'negative' })
    formats.set(key, format)
  }
  return format
}

/** Formats a number in German notation in every language, because lists must match the printed invoices. */
export function formatNumber(
  value: number | null | undefined,
  { minimum, maximum }: { minimum?: number; maximum?: number } = {},
) {
  if (value === null || value === undefined) return ''
  return numberFormat('de-DE', minimum ?? Math.min(2, maximum ?? 2), maximum ?? Math.max(2, minimum ?? 2)).format(value)
}

const separators = remember((locale: string) => {
  const parts = numberFormat(locale).formatToParts(11111.1)
  const separator = (type: Intl.NumberFormatPartTypes) => parts.find((part) => part.type === type)?.value ?? ''
  return { thousands: separator('group'), decimal: separator('decimal') }
})

/** Parses a number. Returns 0 for a text that does not start with one. */
export function parseLocalizedNumber(text: string | number | null | undefined, locale = 'de') {
  if (typeof text === 'number') return text
  const { thousands, decimal } = separators(locale)
  return Number.parseFloat((text ?? '').replaceAll(thousands, '').replaceAll(decimal, '.')) || 0
}

interface NumberInputFormat {
  locale?: string
  /** Whether the user has left the field. Missing decimals are then added. */
  isFinished?: boolean
  maximumFractionDigits?: number
  minimumFractionDigits?: number
}

/**
 * Returns the text that a number input shows for a value or for what the user has typed or pasted; undefined when it is
 * empty.
 */
export function formatNumberInput(
  value: number | string | null | undefined,
  { locale = 'de', isFinished = false, minimumFractionDigits = 0, maximumFractionDigits = 0 }: NumberInputFormat = {},
) {
  const most = Math.max(maximumFractionDigits, minimumFractionDigits)
  const text = typeof value === 'number' ? numberFormat(locale, 0, most).format(value) : (value ?? '')
  if (!text) return undefined
  const { thousands, decimal } = separators(locale)
  const [integer = '', ...rest] = text.split(decimal)
  const digits = integer.replace(/\D/g, '')
  let decimals = rest.join('').replace(/\D/g, '')
  if (isFinished && !digits && !decimals) return ''
  if (isFinished) decimals = decimals.padEnd(minimumFractionDigits, '0')
  // A minus anywhere before the first digit counts: "€ -5,00" must not become positive.
  const sign = /^\D*[-−]/.test(integer) ? '-' : ''
  decimals = decimals.slice(0, most)
  const hasDecimals = decimals || (rest.length > 0 && !isFinished)
  return sign + digits.replace(/\B(?=(\d{3})+$)/g, thousands) + (hasDecimals ? decimal + decimals : '')
}

/** Extends the format of an input so that it shows all stored decimals: looking at a value must not round it. */
export function withStoredDigits(value: unknown, format: NumberInputFormat): NumberInputFormat {
  // Twelve significant digits: the rest are rounding errors of calculated values.
  const [, decimals = ''] = numberFormat('en', 0, 12)
    .format(Number(Number(value ?? 0).toPrecision(12)))
    .split('.')
  return { ...format, maximumFractionDigits: Math.max(format.maximumFractionDigits ?? 0, decimals.length) }
}

/** Formats an input while the user types. The caret keeps its distance from the end. */
export function applyNumberFormat(input: HTMLInputElement, options?: NumberInputFormat, inputType?: string) {
  let typed = input.value
  let caret = input.selectionStart ?? typed.length
  let text = formatNumberInput(typed, options)
  // Backspace has deleted a thousands separator, which formatting restores. Delete the digit before it instead.
  if (inputType === 'deleteContentBackward' && caret > 0 && text && text.length > typed.length) {
    typed = typed.slice(0, --caret) + typed.slice(caret + 1)
    text = formatNumberInput(typed, options)
  }
  if (text === undefined) return undefined
  caret += text.length - typed.length
  input.value = text
  input.setSelectionRange(Math.max(caret, 0), Math.max(caret, 0))
  return text
}

export const getCurrencySymbol = (code: string) => ({ EUR: '€', USD: '$' })[code] ?? code

export const currencyLabel = (currency: { name?: string | null } | null | undefined) =>
  currency?.name ? (textOf('CURRENCY.SYMBOLS', currency.name) ?? currency.name) : ''

const sizeUnits = ['Bytes', 'KB', 'MB', 'GB', 'TB']

/** "2 KB", "1,43 MB": two decimals from megabytes on. */
export function formatFileSize(bytes: number | null | undefined) {
  if (!bytes) return '0 Bytes'
  const unit = Math.min(Math.floor(Math.log2(bytes) / 10), sizeUnits.length - 1)
  return `${formatNumber(bytes / 1024 ** unit, { minimum: 0, maximum: unit < 2 ? 0 : 2 })} ${sizeUnits[unit]}`
}
