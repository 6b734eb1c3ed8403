import { language } from './texts.ts'

const formats = new Map<string, Intl.NumberFormat>()

/** Caches the formats: creating one costs a hundred times as much as using it, and lists use one in every cell. */
function numberFormat(minimumFractionDigits: number, maximumFractionDigits: number, useGrouping = true) {
  const key = `${minimumFractionDigits} ${maximumFractionDigits} ${useGrouping}`
  let format = formats.get(key)
  if (!format) {
    format = new Intl.NumberFormat('de-DE', {
      minimumFractionDigits,
      maximumFractionDigits,
      useGrouping,
      signDisplay: 'negative',
    })
    formats.set(key, format)
  }
  return format
}

/** Uses German notation in every language, so that lists match the printed documents. */
export function formatNumber(
  value: number | null | undefined,
  { minimum, maximum }: { minimum?: number; maximum?: number } = {},
) {
  if (value === null || value === undefined) return ''
  return numberFormat(minimum ?? Math.min(2, maximum ?? 2), maximum ?? Math.max(2, minimum ?? 2)).format(value)
}

/** Quantities, prices and amounts keep up to four decimals. */
export const MOST_DECIMALS = 4

/**
 * Returns the text in which a number is edited: "1234,5". It has all stored digits, and no thousands separators that
 * could be mistaken for a typed decimal point.
 */
export function numberToEdit(value: number | null | undefined, minimumFractionDigits = 0) {
  if (value === null || value === undefined) return ''
  // Twelve significant digits: the rest are rounding errors of calculated values.
  return numberFormat(minimumFractionDigits, 12, false).format(Number(Number(value).toPrecision(12)))
}

/**
 * Parses a typed or pasted number in German or English notation. Returns 0 for a text without digits. The last separator
 * is the decimal sign, unless it occurs twice or is a point before three digits, as in "1.250". With `isGroupedByComma`,
 * this also holds for a comma.
 */
export function parseLocalizedNumber(
  text: string | number | null | undefined,
  maximumFractionDigits = MOST_DECIMALS,
  isGroupedByComma = false,
) {
  if (typeof text === 'number') return text
  const [before = '', number = '', after = ''] = /^(\D*?)([.,]?\d(?:.*\d)?)(.*)$/s.exec(text ?? '')?.slice(1) ?? []
  const written = number.replace(/[^\d.,]/g, '')
  const parts = written.split(/[.,](?=\d*$)/)
  const decimalSign = written[parts[0]!.length]
  const isGroup = /^0*[1-9]\d{0,2}[.,]\d{3}$/.test(written) && (decimalSign === '.' || isGroupedByComma)
  const isThousands = isGroup || (!!decimalSign && parts[0]!.includes(decimalSign))
  const digits = (isThousands ? [written] : parts).map((part) => part.replace(/\D/g, '')).join('.')
  // Round the decimal text: as a binary number 1.005 is slightly smaller.
  const size = Math.round(Number(`${digits || 0}e${maximumFractionDigits}`)) / 10 ** maximumFractionDigits
  // A minus anywhere before the first digit counts, as in "€ -5,00", and one right behind the last, as in "50-".
  return size && (/[-−–]/.test(before) || /^\s*[-−–]/.test(after)) ? -size : size
}

/**
 * Parses the number of a record: "10 302" and "10.302" are 10302. Any other text is returned unchanged, so that its field
 * is marked. Undefined for an empty text.
 */
export function parseRecordNumber(text: string) {
  const digits = text.replace(/[\s.]/g, '')
  if (!digits) return undefined
  return /^\d+$/.test(digits) ? Number(digits) : text
}

/** One number with a text before and after it. The separator of thousands cannot also be the decimal sign. */
const ONE_NUMBER = /^([^\d.,]*)(?=.?\d)(?:\d{1,3}(?:([.,'’\s])\d{3})+(?:(?!\2)[.,]\d*)?|\d*(?:[.,]\d*)?)(\D*)$/

/** The names of each known unit. */
const UNITS = [
  '€ eur euro',
  '$ usd',
  'chf',
  '% prozent percent',
  'kg',
  'stk stck stück st pcs',
  'h std stunde stunden hour hours',
  'tag tage tagen day days',
].map((names) => names.split(' '))

/** Returns the first name of each unit: "12 €/Stück" has the units "€" and "stk". */
const unitsIn = (text: string) =>
  (text.toLowerCase().match(/[^\s.,:/+−–-]+/g) ?? []).map(
    (word) => UNITS.find((names) => names.includes(word))?.[0] ?? word,
  )

/**
 * Parses the text of a number field. Returns null for an empty text, and undefined if it is not one number: "2.500.00" or
 * "2x4". Only units can stand beside the number, because other words can change it: "45 Tsd", "500 netto". If the field has
 * a `unit`, no other one is accepted: "5 €" beside "%", "2 days" beside "Std.".
 *
 * In English, "12,500" is twelve thousand five hundred, unless the field held decimals before (`over`): it shows them after
 * a comma, so the user may have continued them.
 */
export function parseTypedNumber(text: string, maximumFractionDigits?: number, unit?: string, over?: number | null) {
  if (/^[\s.,−–-]*$/.test(text)) return null
  const [found, before, , after] = ONE_NUMBER.exec(text) ?? []
  if (!found) return undefined
  const own = unit === undefined ? undefined : unitsIn(unit)
  const isAccepted = (name: string, index: number) =>
    own ? name === own[index] : UNITS.some(([known]) => known === name)
  const areUnits = unitsIn(`${before} ${after}`).every(isAccepted)
  const isGroupedByComma = language() === 'en' && Number.isInteger(over ?? 0)
  return areUnits ? parseLocalizedNumber(text, maximumFractionDigits, isGroupedByComma) : undefined
}

const HOURS_AND_MINUTES = /^\s*(\d*)\s*(?::|h|Std\.?)\s*(\d{1,2})\s*(?:h|m|min\.?)?\s*$/i
const MINUTES = /^\s*()(\d+)\s*(?:m|min\.?|Minuten?|minutes?)\s*$/i
const HOURS = /^[^\p{L}]*(?:h|Std\.?|Stunden?|hours?)?\s*$/iu

/** Parses a duration in hours like `parseTypedNumber`. "1:30", "1h 30" and "90 min" are 1.5. */
export function parseHours(text: string, over?: number | null) {
  const [, hours, minutes] = HOURS_AND_MINUTES.exec(text) ?? MINUTES.exec(text) ?? []
  if (minutes) return Number((Number(hours) + Number(minutes) / 60).toFixed(MOST_DECIMALS))
  return HOURS.test(text) ? parseTypedNumber(text, undefined, undefined, over) : undefined
}

export const getCurrencySymbol = (code: string) => ({ EUR: '€', USD: '$' })[code] ?? code

/** The symbol of a currency record. */
export const currencyLabel = (currency: { name?: string | null } | null | undefined) =>
  getCurrencySymbol(currency?.name ?? '')

const sizeUnits = ['Bytes', 'KB', 'MB', 'GB', 'TB']

/** "2 KB", "1,43 MB": two decimals from megabytes on. */
export function formatFileSize(bytes: number | null | undefined) {
  if (!bytes) return '0 Bytes'
  const unit = Math.min(Math.floor(Math.log2(bytes) / 10), sizeUnits.length - 1)
  return `${formatNumber(bytes / 1024 ** unit, { minimum: 0, maximum: unit < 2 ? 0 : 2 })} ${sizeUnits[unit]}`
}
