import { digits, type SectionFormat } from './sectionFormat.ts'

/** The units with their names, which can be shortened: "1 Std", "90 m". */
const UNITS = { h: ['stunden', 'std', 'hours', 'hrs'], m: ['minuten', 'minutes', 'mins'] }
const unitOf = (word: string) =>
  Object.entries(UNITS).find(([, names]) => names.some((name) => name.startsWith(word)))?.[0]

/** "1 Std. 20 min" becomes "1h20m". Words without a meaning become "?". */
const withShortUnits = (typed: string) =>
  typed
    .toLowerCase()
    .replace(/(?<=\d ?\p{L}+) (und|and) /u, ' ')
    .replace(/\s*(?:(\p{L}+)[.:]?|([:;.,]))\s*/gu, (_, word, separator) => separator ?? unitOf(word) ?? '?')
    .trim()

/** Hours, with minutes after a separator or as the last two of three or four digits. */
const HOURS = /^(\d{0,2})(?:[h:; ](\d{0,2})[hm]?|(\d\d))?$/
/** A decimal sign always means parts of an hour: "4,25" is 4:15, as on a payslip. */
const DECIMAL_HOURS = /^(\d{0,2}[.,]\d*)h?$/

/** The minutes of a whole duration. Undefined if the keys are none. */
function parseMinutes(keys: string) {
  if (!/\d/.test(keys)) return undefined
  const [, onlyMinutes] = /^(\d+)m$/.exec(keys) ?? []
  if (onlyMinutes) return Number(onlyMinutes)
  const [, decimal] = DECIMAL_HOURS.exec(keys) ?? []
  if (decimal) return Math.round(Number(decimal.replace(',', '.')) * 60)
  const [, hours, afterSeparator, lastDigits = afterSeparator] = HOURS.exec(keys) ?? []
  return hours === undefined ? undefined : Number(hours) * 60 + Number(lastDigits ?? 0)
}

/**
 * Up to 99 hours and 59 minutes. "8" and "12" are hours, "130" and "1:30" include minutes, "1,5" and "1,50" are one
 * and a half hours, "15 min" are minutes. Any other text, such as "2 days", is shown as typed.
 */
export const durationSections: SectionFormat = {
  blank: '00:00',
  splitter: ':',
  read: (text, section, typed) => {
    const keys = withShortUnits(typed)
    if (/^[:;., ]*$/.test(keys)) return { text, section, isFinished: false }
    // A digit too much starts the minutes again.
    if ((section ? /^\d{3,}$/ : /^(\d{4}|\d{0,2}[:; ]\d\d)\d$/).test(keys)) return undefined
    const isPart = section > 0 && /^\d\d?m?$/.test(keys)
    const minutes = isPart ? Number(text.slice(0, 2)) * 60 + Number.parseInt(keys, 10) : parseMinutes(keys)
    if (minutes === undefined || minutes >= 6000) return { text: typed, section: 1, isFinished: false }
    return {
      text: `${digits(Math.floor(minutes / 60))}:${digits(minutes % 60)}`,
      section: section || typed.length > 1 ? 1 : 0,
      isFinished: true,
    }
  },
  // Stops at both ends instead of wrapping around.
  step: (section, value, by) => digits(Math.min(Math.max(value + by, 0), section === 0 ? 99 : 59)),
  isValid: (text) => /^\d\d:\d\d$/.test(text),
  isAmount: true,
}
