import { DateTime } from 'luxon'
import { parseLocaleDate } from '../../i18n/dates.ts'
import { digits, type Entry, readSections, type SectionFormat, wrap } from './sectionFormat.ts'

const readDayFirst = readSections('__.__.____', '.', [31, 12, 9999])
const readYearFirst = readSections('____.__.__', '.', [9999, 12, 31])

/**
 * Whether a date begins with its year, as in "2027-01-05" and "20270105". "2012." and "20122026" begin with a day and a
 * month.
 */
const startsWithYear = (keys: string) =>
  /^(19|20)(\d\d[/-]|(00|1[3-9]|[2-9]\d)\D|\d\d(0[1-9]|1[0-2])\d\d(?!\d))/.test(keys)

function readDate(text: string, section: number, keys: string): Entry | undefined {
  if (section || !startsWithYear(keys)) return readDayFirst(text, section, keys)
  const reversed = (date: string) => date.split('.').toReversed().join('.')
  const entry = readYearFirst(reversed(text), 0, keys)
  return entry && { ...entry, text: reversed(entry.text), section: 2 - entry.section }
}

/** The first letters of each month in German and English. */
const MONTHS = 'jan|jän feb mar|mär|mae|mrz apr mai|may jun jul aug sep okt|oct nov dez|dec'
  .split(' ')
  .map((names) => new RegExp(`(?<!\\p{L})(${names})`, 'iu'))
/** The number of the month that a text names, or 0. */
const monthIn = (text: string) => MONTHS.findIndex((name) => name.test(text)) + 1

/** "Mo", "Mo, 5." and "2027 1" are only the beginning of a date. After "Jan 5," a time can follow. */
const isBeginning = (keys: string) =>
  /^(\D+|(19|20)\d\d\D+\d*)$/.test(keys) || (/^\D*\d\d?\D$/.test(keys) && !monthIn(keys))

/**
 * Replaces the name of a month with its number: "5. Januar 2027" and "Jan 5, 2027" become "5.1. 2027". Any other word in
 * its place becomes 0, so that the field is marked. Words before and after the date have no meaning: "Mo, 28.12."
 */
function withoutNames(typed: string, isLeft: boolean) {
  const keys = typed.replace(/(?<=\d)(st|nd|rd|th)/i, '')
  const [, before = '', first = '', between = '', rest = ''] = /^(\D*)(\d*)(\D*)(.*)$/.exec(keys) ?? []
  // A blank can precede a time.
  const gap = between.endsWith(' ') ? ' ' : ''
  const firstMonth = monthIn(before)
  // "Jan 2027" has no day.
  if (firstMonth && first.length > 2) return `0.${firstMonth}.${first}`
  // "Jan 12-14" is a period.
  if (firstMonth && between === '-' && rest.length < 3) return `${first}.${firstMonth}.`
  if (firstMonth && first) return `${first}.${firstMonth}.${gap}${rest}`
  if (!/\p{L}/u.test(between) || !/^(\d\d?|(19|20)\d\d)$/.test(first)) return first + between + rest
  const month = monthIn(between)
  const isStillTyped = !month && !rest && !isLeft
  return isStillTyped ? `${first}.` : `${first}.${month}.${gap}${rest}`
}

/** Words that can precede a date. Each can be shortened: "Mo, 28.12." */
const WORDS_BEFORE_DATE = [
  'montag dienstag mittwoch donnerstag freitag samstag sonnabend sonntag am ab bis zum vom den',
  'monday tuesday wednesday thursday friday saturday sunday on by from until the',
].flatMap((words) => words.split(' '))

/** As `withoutNames`, but after any other word the day is 0, so that the field is marked: "KW 53" is no date. */
function readNames(keys: string, isLeft: boolean) {
  const [before = ''] = /^\D*(?=\d)/.exec(keys) ?? []
  const words = before.toLowerCase().match(/\p{L}+/gu) ?? []
  const isKnown = (word: string) => monthIn(word) > 0 || WORDS_BEFORE_DATE.some((known) => known.startsWith(word))
  return words.every(isKnown) ? withoutNames(keys, isLeft) : '0'
}

/** After "5. 1. ", two digits are a year if they cannot be an hour. */
const YEAR_AFTER_BLANK = /^(2[4-9]|[3-9]\d|(19|2[01])\d\d)(?!\d)/

/**
 * Removes what follows the date, so that it does not become a year or another date: a time as in "5.1. 14", "5.1. 9:30" and
 * "28.12.2026 930", or the end of a period as in "28.12.-30.12."
 */
function withoutRest(section: number, allKeys: string, isLeft: boolean) {
  const keys = allKeys.replace(/^(\d+\D+\d+\D+|.* )\d{0,2}:.*$/, '$1').replace(/^(\d+\.\d+\.(\d{4})?)-.*$/, '$1')
  for (const { index } of keys.matchAll(/ /g)) {
    const date = keys.slice(0, index + 1)
    const entry = readDate(dateSections.blank, section, date)
    if (entry?.isFinished) return date
    if (entry?.section !== 2) continue
    const rest = keys.slice(index + 1).trimStart()
    const [year] = YEAR_AFTER_BLANK.exec(rest) ?? (isLeft ? [] : (/^\d{1,3}$/.exec(rest) ?? []))
    return date + (year ?? '')
  }
  return keys
}

/** Words between a day and its month or time: "5th of January", "8 um 9:30". */
const LINKING_WORD = /^(of|um|at|ab|gegen|ca)(?!\p{L})/iu

/**
 * The focus is already in the field of the time when a month or year follows: "5 1", "5 Jan", "5. 1. 27". Returns the whole
 * date, or undefined if `rest` is a time. Four digits can be both: then they are a year if it is near.
 */
export function joinRestOfDate(date: string, rest: string) {
  const number = Number(/^(\d\d?|\d{4})[.,]?$/.exec(rest)?.[1])
  const isName = monthIn(rest) > 0 || (/^\p{L}/u.test(rest) && !LINKING_WORD.test(rest))
  const isMonth = /^\D*\d\d?\p{L}*$/u.test(date) && !lacksYear(date) && (isName || (number >= 1 && number <= 12))
  const isTime = /^([01]\d|2[0-3])[0-5]\d$/.test(rest) && Math.abs(number - new Date().getFullYear()) >= 4
  const isYear = lacksYear(date) && number > 23 && number < 2200 && !isTime
  return isMonth || isYear ? withoutNames(`${date}.${rest}`, true).replace(/\D+/g, '.') : undefined
}

/** Whether a typed date has a day and a month, but no year yet. */
const lacksYear = (keys: string) =>
  /\d\.____$/.test(readDate(dateSections.blank, 0, withoutNames(keys, true))?.text ?? '')

/**
 * Completes a short year as shown in the lists: "24" is 2024. A missing year is that of the first such day from `earliest`
 * on, which can depend on the date that the user has typed over.
 */
const withYear =
  (earliest: (over: DateTime) => DateTime): SectionFormat['complete'] =>
  (text, over) => {
    if (over === undefined || !/\d\.____$/.test(text)) return text.replace(/\.(\d\d)__$/, '.20$1')
    const first = earliest(parseLocaleDate(over, 'dd.MM.yyyy'))
    const day = text.replace('____', String(first.year))
    return parseLocaleDate(day, 'dd.MM.yyyy') >= first ? day : text.replace('____', String(first.year + 1))
  }

/** A date in a text. Without a year, a time can follow: "5.1. 14:30". */
const DATE_IN_TEXT =
  /(?<!\d)(\d{4}-\d{2}-\d{2}|\d{1,2}([./])\s*\d{1,2}\2((\s*\d{4}|\d\d|\s+(2[4-9]|[3-9]\d))(?![\d:]))?)/

/**
 * For filters, which look back more than ahead: a missing year is the current one, or the last one if the day was in the
 * two quarters before this one.
 */
export const dateSections: SectionFormat = {
  blank: '__.__.____',
  splitter: '.',
  read: (text, section, keys, isLeft = false) => {
    const month = section === 1 && !/\d/.test(keys) ? monthIn(keys) : 0
    return readDate(text, section, month ? digits(month) : withoutRest(section, readNames(keys, isLeft), isLeft))
  },
  precedesNumber: (words) => monthIn(words) > 0,
  isBeginning,
  // A date can be anywhere in a pasted text: "Mo., 28. 12. 2026, 9:30 Uhr".
  find: (pasted) =>
    (DATE_IN_TEXT.exec(pasted) ?? DATE_IN_TEXT.exec(withoutNames(pasted, true)))?.[0].replace(/\s/g, ''),
  step: (section, value, by) => {
    if (section === 2) return digits(value ? value + by : new Date().getFullYear(), 4)
    return digits(value ? wrap(value + by, 1, section === 0 ? 31 : 12) : 1)
  },
  // Other years are typing errors, such as a time in their place: "0930".
  isValid: (text) => {
    const { year } = parseLocaleDate(text, 'dd.MM.yyyy')
    return year >= 1900 && year < 2200
  },
  complete: withYear(() => {
    const now = DateTime.now()
    return DateTime.min(now.startOf('year'), now.startOf('quarter').minus({ quarters: 2 }))
  }),
}

/** A missing year is that of the first such day from `earliest` on. */
export const dateSectionsFrom = (earliest: (over: DateTime) => DateTime): SectionFormat => ({
  ...dateSections,
  complete: withYear(earliest),
})

const monthsAgo = (months: number) => DateTime.now().startOf('day').minus({ months })
/** The second if the first is not valid. */
const later = (first: DateTime, second: DateTime) => (first > second ? first : second)

/** Typed over a date to come, a day and month mean the nearest such day to that date. */
const recordDateSections = (earliest: () => DateTime) =>
  dateSectionsFrom((over) => (over > DateTime.now() ? later(over.minus({ months: 6 }), earliest()) : earliest()))

/** For dates that can be planned or past: a missing year is only in the past if the day was at most three months ago. */
export const nearDateSections = recordDateSections(() => monthsAgo(3))

/** For what has mostly happened, such as an expense: a missing year is rarely in the future. */
export const pastDateSections = recordDateSections(() => monthsAgo(11))

/** For plans: a missing year is only in the past if the day was at most a month ago. */
export const comingDateSections = recordDateSections(() => monthsAgo(1))

/** For the end of a period: as `nearDateSections`, but a missing year never leads to a day before `start`. */
export const endDateSections = (start: () => DateTime) => recordDateSections(() => later(start(), monthsAgo(3)))

/** The date of a birth: "75" is 1975, and no time follows it. A missing year is not completed. */
export const birthDateSections: SectionFormat = {
  ...dateSections,
  read: (text, section, keys, isLeft = false) => readDate(text, section, readNames(keys, isLeft)),
  complete: (text) => {
    const date = dateSections.complete!(text)
    return date !== text && parseLocaleDate(date, 'dd.MM.yyyy') > DateTime.now()
      ? date.replace(/20(?=\d\d$)/, '19')
      : date
  },
}
