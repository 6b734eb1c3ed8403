import { DateTime } from 'luxon'
import { parseLocaleDate } from '../../i18n/dates.ts'
import { digits, type Entry, readSections, type SectionFormat, wrap } from './sectionFormat.ts'
import { readTyped } from './typedKeys.ts'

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

/** "Mo", "5", "Mo, 5." and "2027 1" are only the beginning of a date. After "Jan 5," a time can follow. */
const isBeginning = (keys: string) =>
  /^(\D+|(19|20)\d\d(\D+\d*)?)$/.test(keys) || (/^\D*\d\d?\D*$/.test(keys) && !monthIn(keys))

/** Replaces the name of a month with its number: "5. Januar 2027" and "Jan 5, 2027" become "5.1. 2027". */
function withoutNames(typed: string) {
  const keys = typed.replace(ORDINAL, '')
  const [, before = '', first = '', between = '', rest = ''] = /^(\D*)(\d*)(\D*)(.*)$/.exec(keys) ?? []
  const month = monthIn(before) || monthIn(between)
  if (!month) return first + between + rest
  // "Jan 12-14" is a period.
  if (monthIn(before) && between === '-' && rest.length < 3) return `${first}.${month}.`
  // A blank can precede a time.
  return `${first}.${month}.${between.endsWith(' ') ? ' ' : ''}${rest}`
}
const ORDINAL = /(?<=\d)(st|nd|rd|th)(?!\p{L})/iu

const WEEKDAYS =
  'montag dienstag mittwoch donnerstag freitag samstag sonnabend sonntag monday tuesday wednesday thursday friday saturday sunday'
/** Words without a meaning for the date, before and after its first number. */
const OTHER_WORDS = [/^(am|ab|bis|zum|vom|den|on|by|from|until|the)$/, /^of$/]

/** Whether all words belong to a date, as in "Mo, 28.12.", but not in "KW 53", "5 Jan 2 pm" and "Jan 2027". */
function areWordsKnown(keys: string) {
  const [before = '', isYear] = /^\D*(?=(\d{3})?)/.exec(keys) ?? []
  if (isYear && monthIn(before)) return false
  return [before, keys.slice(before.length).replace(ORDINAL, '')].every((part, index) =>
    (part.toLowerCase().match(/\p{L}+/gu) ?? []).every(
      (word) =>
        monthIn(word) > 0 ||
        OTHER_WORDS[index]!.test(word) ||
        (word.length > 1 && WEEKDAYS.split(' ').some((day) => day.startsWith(word))),
    ),
  )
}

/** "5.1. 14" can end with an hour, "5. 1. 27" only with a year. */
const WITH_HOUR = /^(\d+\D+\d+\D*|\d{3,4}\D*) ([01]\d|2[0-3])\D*$/
/** In the month, "1.2028" also changes the year, but "1/15" can be a day. */
const TWO_NUMBERS = /^\d\d?\D+\d\d?\D*$/
/** "14:30" is a time, "+3" a number of days. */
const NO_DATE = /:|^\s*[+-]/
const END_OF_PERIOD = /(?<=^\d+\.\d+\.(\d{4})?)-.*$/

/**
 * The focus is already in the field of the time when a year follows: "5. 1. 27". Returns the whole date, or undefined if
 * `rest` is a time. Four digits can be both: then they are a year if it is near.
 */
export function joinYear(format: SectionFormat, date: string, rest: string) {
  const isTime = /^([01]\d|2[0-3])[0-5]\d$/.test(rest) && Math.abs(Number(rest) - new Date().getFullYear()) >= 4
  return isTime || !date || !rest ? undefined : readTyped(format, `${date} ${rest}`)
}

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
  read: (text, section, keys, isLeft) => {
    if (NO_DATE.test(keys) || !areWordsKnown(keys)) return undefined
    if (/^\P{N}*\p{L}\P{N}*$/u.test(keys)) {
      const month = section === 1 && monthIn(keys)
      return month ? readDate(text, section, digits(month)) : undefined
    }
    const date = withoutNames(keys).replace(END_OF_PERIOD, '')
    const isMore = monthIn(date) > 0 || (isLeft && (WITH_HOUR.test(date) || (section === 1 && TWO_NUMBERS.test(date))))
    return isMore ? undefined : readDate(text, section, date)
  },
  precedesNumber: (words) => monthIn(words) > 0,
  isBeginning,
  // A date can be anywhere in a pasted text: "Mo., 28. 12. 2026, 9:30 Uhr".
  find: (pasted) => (DATE_IN_TEXT.exec(pasted) ?? DATE_IN_TEXT.exec(withoutNames(pasted)))?.[0].replace(/\s/g, ''),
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
/** The later date. If the first is not valid, the second. */
const later = (first: DateTime, second: DateTime) => (first > second ? first : second)

/** If a day and a month replace a future date, they mean the nearest such day to it. */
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

/** The date of a birth: "75" is 1975, and no hour follows it. A missing year is not completed. */
export const birthDateSections: SectionFormat = {
  ...dateSections,
  read: (text, section, keys) => dateSections.read(text, section, keys),
  complete: (text) => {
    const date = dateSections.complete!(text)
    return date !== text && parseLocaleDate(date, 'dd.MM.yyyy') > DateTime.now()
      ? date.replace(/20(?=\d\d$)/, '19')
      : date
  },
}
