import { remember } from '../lib/remember.ts'
import { textOf } from './texts.ts'

const formats = new Map<string, Intl.NumberFormat>()

/** Making a format costs a hundred times what using it costs, and a list uses it in every cell. */
function numberFormat(locale: string, minimumFractionDigits = 0, maximumFractionDigits = 3) {
  const key = `${locale} ${minimumFractionDigits} ${maximumFractionDigits}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.NumberFormat(locale, { minimumFractionDigits, maximumFractionDigits, signDisplay: 'negative' })
    formats.set(key, format)
  }
  return format
}

/** German notation whatever the language: what stands in a list also stands on the printed invoice. */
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

/** The number that a text means; 0 for a text that does not start with one. */
export function parseLocalizedNumber(text: string | number | null | undefined, locale = 'de') {
  if (typeof text === 'number') return text
  const { thousands, decimal } = separators(locale)
  return Number.parseFloat((text ?? '').replaceAll(thousands, '').replaceAll(decimal, '.')) || 0
}

interface NumberInputFormat {
  locale?: string
  /** The user has left the field: missing decimals are added. */
  isFinished?: boolean
  maximumFractionDigits?: number
  minimumFractionDigits?: number
}

/** What a number input shows for a value or for what has been typed or pasted so far; undefined when it is empty. */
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
  // A minus counts wherever it stands before the first digit: "€ -5,00" must not turn into a claim.
  const sign = /^\D*[-−]/.test(integer) ? '-' : ''
  decimals = decimals.slice(0, most)
  const hasDecimals = decimals || (rest.length > 0 && !isFinished)
  return sign + digits.replace(/\B(?=(\d{3})+$)/g, thousands) + (hasDecimals ? decimal + decimals : '')
}

/** The format in which a number is edited: what is stored is not rounded because somebody has looked at it. */
export function withStoredDigits(value: unknown, format: NumberInputFormat): NumberInputFormat {
  // Twelve figures: more are the noise of calculated fractions.
  const [, decimals = ''] = numberFormat('en', 0, 12)
    .format(Number(Number(value ?? 0).toPrecision(12)))
    .split('.')
  return { ...format, maximumFractionDigits: Math.max(format.maximumFractionDigits ?? 0, decimals.length) }
}

/** Formats an input while its user types; the caret keeps its distance from the end. */
export function applyNumberFormat(input: HTMLInputElement, options?: NumberInputFormat, inputType?: string) {
  let typed = input.value
  let caret = input.selectionStart ?? typed.length
  let text = formatNumberInput(typed, options)
  // Backspace has met a thousands separator, which comes back at once: the figure before it is meant.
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

/** "2 KB", "1,43 MB": two places from a megabyte on. */
export function formatFileSize(bytes: number | null | undefined) {
  if (!bytes) return '0 Bytes'
  const unit = Math.min(Math.floor(Math.log2(bytes) / 10), sizeUnits.length - 1)
  return `${formatNumber(bytes / 1024 ** unit, { minimum: 0, maximum: unit < 2 ? 0 : 2 })} ${sizeUnits[unit]}`
}
