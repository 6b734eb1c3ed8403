import { DateTime } from 'luxon'
import { parseLocaleDate } from '../../i18n/dates.ts'

/**
 * A text that consists of sections of two or four digits, such as a date. Each key changes one section; there is no
 * free text.
 */
export interface SectionFormat {
  /** The empty text, with a placeholder for each digit. */
  blank: string
  splitter: string
  /**
   * Enters keys into the text, starting at a section. Returns undefined if they do not fit there. `isLeft` means that no
   * more keys follow.
   */
  read: (text: string, section: number, keys: string, isLeft?: boolean) => Entry | undefined
  /** The text of a section after a step up or down. The value 0 means that the section is empty. */
  step: (section: number, value: number, by: number) => string
  isValid: (text: string) => boolean
  /** Completes a partial entry. `over` is the text that it replaces, unless it only changes a section. */
  complete?: (text: string, over?: string) => string
  /** Letters that can have a meaning, such as the initials of units. */
  letters?: RegExp
  /**
   * Set for durations: the value is never empty, each digit is reported at once, and Backspace removes single digits.
   */
  isAmount?: boolean
}

interface Entry {
  text: string
  /** The selected section. */
  section: number
  /** The last key has completed the entry. If the text is valid, it can be reported. */
  isFinished: boolean
}

export interface SectionState extends Entry, Pick<TypedKeys, 'isPointed'> {
  typed?: TypedKeys
}

/** The keys typed since a section was selected, and the text and section that they are entered into. */
interface TypedKeys {
  keys: string
  text: string
  section: number
  correction?: Correction
  /** The section was selected with a click. The user may also type the whole text there. */
  isPointed?: boolean
  /** What was typed before, if these keys have started a full section again. Backspace returns to it. */
  previous?: TypedKeys
}

/** What Backspace has left of the typed keys, the number of removed keys, and what the user has typed since. */
interface Correction {
  left: string
  removed: number
  added: string
}

/**
 * The keys after a correction. Some users continue after the digits that were right: "18", Backspace, "9" is 19. Others
 * type the number again: "18", Backspace, "19". Then there is a digit too much.
 */
function correctedKeys({ left, removed, added }: Correction, sectionAfter: (keys: string) => number | undefined) {
  const [before, after] = [/\d*$/.exec(left)![0].length, /^\d*/.exec(added)![0].length]
  // A 9 in a day or an hour is already the whole number.
  const isOpen = sectionAfter(left) === sectionAfter(left.slice(0, -1))
  const isAgain = isOpen && (before + after) % 2 === 1 && after > 0 && after !== removed
  // Without separators, only the last number is typed again: "1501", Backspace, "02" is 1502.
  return (isAgain ? left.slice(0, left.length - (before > 4 ? before - 4 : before % 2)) : left) + added
}

const SEPARATOR = /[^\p{L}\p{N}]/u
const digits = (value: number, length = 2) => String(value).padStart(length, '0')

/** Wraps around at both ends: 31 + 1 = 1. */
const wrap = (value: number, first: number, count: number) => ((((value - first) % count) + count) % count) + first

/**
 * Reads digits into sections, each with a highest number. A section ends with a separator, or with a digit that no
 * longer fits: "532027" is the fifth of March. The entry is only finished with its last section, so that a change from
 * 8:50 to 9:10 does not report 9:50.
 */
const readSections =
  (blank: string, splitter: string, highest: number[]): SectionFormat['read'] =>
  (text, from, keys) => {
    const sections = text.split(splitter)
    const places = blank.split(splitter)
    const last = places.length - 1
    let section = from
    let isFinished = false
    let typed = ''
    const write = (next: string) => {
      typed = next
      sections[section] = places[section]!.length === 2 ? typed.padStart(2, '0') : typed.padEnd(4, '_')
    }
    const end = () => {
      typed = ''
      if (section === last) isFinished = true
      else section += 1
    }
    for (const [, run = '', separator] of keys.matchAll(/(\d*)(\D?)/g)) {
      if (run && isFinished) return undefined
      if (run && run.length <= 2 && separator) {
        // "30." does not belong into a selected year. A blank only ends it.
        const isOther = section === last ? separator !== ' ' : Number(run) > highest[section]!
        if (from && isOther) return undefined
        write(run)
        end()
        continue
      }
      for (const digit of run) {
        if (isFinished) return undefined
        // A number that is too high for the last section stays there, and the field is marked: "9:75".
        const fits = (number: string) => section === last || Number(number) <= highest[section]!
        if (!fits(typed + digit)) end()
        write(typed + digit)
        if (typed.length === places[section]!.length || !fits(`${typed}0`)) end()
      }
      if (separator && typed) end()
    }
    // No digit can follow "9:7".
    if (section === last && Number(`${typed}0`) > highest[section]!) isFinished = true
    return { text: sections.join(splitter), section, isFinished }
  }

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

/** Whether more of the date must follow: "Mo", "Mo, 5.", "2027 1". After "Jan 5," a time can follow. */
export const isBeginning = (keys: string) =>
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

/**
 * For filters, which look back more than ahead: a missing year is the current one, or the last one if the day was in the
 * two quarters before this one.
 */
export const dateSections: SectionFormat = {
  blank: '__.__.____',
  splitter: '.',
  read: (text, section, keys, isLeft = false) =>
    readDate(text, section, withoutRest(section, readNames(keys, isLeft), isLeft)),
  letters: /\p{L}/u,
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

const readTime = readSections('__:__', ':', [24, 59])
/** The end of a period: "9:30-10:30", "9 bis 10", "9 - 10". */
const END_OF_PERIOD = /(?<=\d[:.,]?\d\d|\d |[ap]m)(-|bis|to).*$/i
const SECONDS = /(?<=\d:\d\d):.*$/
/** "9-11" is a period, too, but "9-30" is half past nine. */
const withoutEnd = (keys: string) =>
  keys
    .replace(SECONDS, '')
    .replace(END_OF_PERIOD, '')
    .replace(/^(\d\d?)-(\d\d)$/, (whole, from, to) => (Number(to) > Number(from) && Number(to) <= 24 ? from : whole))

/** Words before an hour, with the minutes that they add to it: "halb 9" is 8:30. */
const MINUTES_BEFORE_HOUR: Record<string, number> = {
  '': 0,
  halb: -30,
  dreiviertel: -15,
  'viertel vor': -15,
  'viertel nach': 15,
  'half past': 30,
  'quarter to': -15,
  'quarter past': 15,
}
const WITHOUT_MEANING = ['um', 'ab', 'gegen', 'ca', 'von', 'at', 'from']
const BEFORE_HOUR = [...Object.keys(MINUTES_BEFORE_HOUR), ...WITHOUT_MEANING]

/** Words after a time, with the first of the twelve hours that they can mean: "12 abends" is midnight. */
const PARTS_OF_DAY = Object.entries({
  am: 0,
  pm: 12,
  morgens: 0,
  früh: 0,
  vormittags: 0,
  mittags: 11,
  nachmittags: 12,
  abends: 13,
  nachts: 18,
})
const UNIT_OF_TIME = /^(uhr?|u|hrs?|h|oclock|noon)/i

const wordsIn = (text: string) => text.toLowerCase().match(/\p{L}+/gu) ?? []

/** Reads the words around a time. Those after it can be shortened. Returns undefined if one is not known. */
function readWords(keys: string) {
  const [, before = keys, time = '', after = ''] = /^(\D*)(\d.*\d|\d)(\D*)$/.exec(keys) ?? []
  const name = wordsIn(before)
    .filter((word) => !WITHOUT_MEANING.includes(word))
    .join(' ')
  // Until the hour follows, the words can be incomplete. One or two letters are slips.
  const canFollow = name.length < 3 || BEFORE_HOUR.some((known) => known.startsWith(name))
  const minutes = time ? MINUTES_BEFORE_HOUR[name] : canFollow ? 0 : undefined
  const part = wordsIn(after).join('').replace(UNIT_OF_TIME, '')
  const [, firstHour] = PARTS_OF_DAY.find(([word]) => part && word.startsWith(part)) ?? []
  const isUnknown =
    minutes === undefined ||
    (minutes && time.length > 2) ||
    (part && firstHour === undefined) ||
    /\d\W*(?!uhr|h)\p{L}/iu.test(time)
  return isUnknown ? undefined : { minutes, time, firstHour }
}

/** "24" is midnight, "2 pm" is 14. */
function hourOfDay(hour: string, firstHour?: number) {
  if (hour === '24') return '00'
  if (firstHour === undefined || Number(hour) > 12) return hour
  return digits(wrap(Number(hour), firstHour, 12) % 24)
}

export const timeSections: SectionFormat = {
  blank: '__:__',
  splitter: ':',
  read: (text, section, allKeys) => {
    const keys = withoutEnd(allKeys)
    const words = readWords(keys)
    // "230 pm" has no leading zero.
    const time = words?.firstHour === undefined ? keys : words.time.replace(/^(\d)(\d\d)$/, '$1:$2')
    const entry = readTime(text, section, time)
    if (!entry) return undefined
    // No such minute, so that the field is marked.
    if (!words) return { text: entry.text.replace(/..$/, '99'), section: 1, isFinished: false }
    const read = entry.text.replace(/^\d\d/, (hour) => hourOfDay(hour, words.firstHour))
    if (!words.minutes) return { ...entry, text: read }
    const minutes = wrap(Number(read.slice(0, 2)) * 60 + words.minutes, 0, 24 * 60)
    return { ...entry, text: `${digits(Math.floor(minutes / 60))}:${digits(minutes % 60)}` }
  },
  letters: /\p{L}/u,
  step: (section, value, by) => digits(wrap(value + by, 0, section === 0 ? 24 : 60)),
  isValid: (text) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text),
  // "8" is eight o'clock. A missing hour is not completed to midnight.
  complete: (text) => text.replace(/(?<=\d:)__$/, '00'),
}

/**
 * Converts the initials of units: "1 Std 20 min" arrives as "1 s 20 m" and is 1:20, "90 m" is 1:30. A blank after "120" can
 * precede a unit.
 */
function withoutUnits(typed: string) {
  const keys = typed.replace(/[^\p{L}\d.,:/-]/gu, ':')
  const minutes = /^(\d+):?m/i.exec(keys)?.[1]
  if (minutes) return `${Math.floor(Number(minutes) / 60)}:${digits(Number(minutes) % 60)}`
  return keys.replace(/[:.]?[hs][:.hs]*/i, ':').replace(/(?<=\d{3}):$/, '')
}

/**
 * Up to 99 hours and 59 minutes. "8" and "12" are hours, "130" and "1:30" include minutes, "1,5" is one and a half
 * hours, "15 min" are minutes.
 */
export const durationSections: SectionFormat = {
  blank: '00:00',
  splitter: ':',
  read: (text, section, keysWithUnits) => {
    const keys = withoutUnits(keysWithUnits)
    if (!/\d/.test(keys)) return { text, section, isFinished: false }
    const typed = section ? /^()()(\d{1,2})$/.exec(keys) : /^(\d{0,2})([.,:/-]?)(\d\d|(?<=\D)\d?|)$/.exec(keys)
    if (!typed) return undefined
    const [, hours, separator = '', rest = ''] = typed
    // After a comma, one digit means tenths of an hour. Two digits are minutes if they are below 60.
    const isFraction = /[.,]/.test(separator) && (rest.length === 1 || Number(rest) > 59)
    const minutes =
      Number(section ? text.slice(0, 2) : hours) * 60 +
      (isFraction ? Math.round(Number(`0.${rest}`) * 60) : Number(rest))
    if (minutes >= 6000) return undefined
    return {
      text: `${digits(Math.floor(minutes / 60))}:${digits(minutes % 60)}`,
      section: section || keys.length > 1 || separator ? 1 : 0,
      isFinished: true,
    }
  },
  // Stops at both ends instead of wrapping around.
  step: (section, value, by) => digits(Math.min(Math.max(value + by, 0), section === 0 ? 99 : 59)),
  isValid: () => true,
  letters: /[hms]/i,
  isAmount: true,
}

/** The position of a section in the text. */
export function sectionRange({ blank, splitter }: SectionFormat, section: number) {
  const before = blank.split(splitter).slice(0, section).join(splitter)
  const start = section ? before.length + 1 : 0
  return { start, end: start + (blank.split(splitter)[section]?.length ?? 0) }
}

/** A caret directly before a separator belongs to the section on its left. */
export const sectionAt = ({ blank, splitter }: SectionFormat, caret: number) =>
  blank.slice(0, caret).split(splitter).length - 1

/** A date in a text. Without a year, a time can follow: "5.1. 14:30". */
const DATE_IN_TEXT =
  /(?<!\d)(\d{4}-\d{2}-\d{2}|\d{1,2}([./])\s*\d{1,2}\2((\s*\d{4}|\d\d|\s+(2[4-9]|[3-9]\d))(?![\d:]))?)/

/**
 * Converts pasted text if it could have been typed: "5.3.26" as well as "05.03.2026". It can end with the unit that is
 * shown beside times and durations. A date can be anywhere in the text: "Mo., 28. 12. 2026, 9:30 Uhr".
 */
export function readPasted({ blank, read, isValid, complete, splitter }: SectionFormat, pasted: string, over = blank) {
  const isDate = blank.split(splitter).length === 3
  const [date] = (isDate && (DATE_IN_TEXT.exec(pasted) ?? DATE_IN_TEXT.exec(withoutNames(pasted, true)))) || []
  const keys = date?.replace(/\s/g, '') ?? pasted.trim().replace(/\s(h|Uhr)$/, '')
  const entry = /^[\d.,:/-]*\d[\d.,:/-]*$/.test(keys) ? read(blank, 0, keys, true) : undefined
  const text = entry && (complete?.(entry.text, over) ?? entry.text)
  return text && isValid(text) ? text : undefined
}

/**
 * The text after the user has left the field. "5.1." typed over an older date means the same as in an empty field: not
 * the older year. A single section, such as a day or an hour, only replaces itself.
 */
export function completed({ blank, read, isValid, complete }: SectionFormat, { text, typed }: SectionState) {
  const readInto = (before: string) => typed && read(before, typed.section, typed.keys, true)?.text
  const anew = typed?.section === 0 ? readInto(blank) : undefined
  const whole = anew && /\d\D+\d/.test(anew) ? complete?.(anew, typed?.text) : undefined
  if (whole && isValid(whole)) return whole
  const changed = (typed && readInto(typed.text)) ?? text
  return complete?.(changed) ?? changed
}

/** Whether words without a number belong to the date or time that follows: "March", "half past". */
const isMeaningful = (words: string) =>
  monthIn(words) > 0 || Object.keys(MINUTES_BEFORE_HOUR).some((one) => one && words.toLowerCase().includes(one))

/** Applies a key to the text. Returns undefined if the format does not handle the key. */
export function pressKey(format: SectionFormat, state: SectionState, key: string): SectionState | undefined {
  const { blank, splitter, step, letters, isValid, isAmount = false } = format
  const sections = state.text.split(splitter)
  const { section } = state
  const text = sections[section] ?? ''
  const empty = blank.split(splitter)[section] ?? ''
  const last = sections.length - 1

  const move = (to: number): SectionState => ({
    // "5.1." gets its year now, because no more keys follow.
    text: state.typed && isValid(completed(format, state)) ? completed(format, state) : state.text,
    section: Math.min(Math.max(to, 0), last),
    isFinished: false,
  })
  const write = (next: string, isFinished = isAmount): SectionState => ({
    text: sections.with(section, next).join(splitter),
    section,
    isFinished,
  })

  switch (key) {
    case 'ArrowLeft':
      return move(section - 1)
    case 'ArrowRight':
      return move(section + 1)
    case 'Home':
      return move(0)
    case 'End':
      return move(last)
    case 'ArrowUp':
      return write(step(section, Number(text) || 0, 1), true)
    case 'ArrowDown':
      return write(step(section, Number(text) || 0, -1), true)
    // Moves from the hours to the minutes. Then the browser moves to the next field.
    case 'Tab':
      return isAmount && section < last ? move(section + 1) : undefined
    case 'Backspace': {
      const { typed } = state
      // The keys after an earlier correction can still be read in both ways.
      const { correction: old } = typed ?? {}
      const earlier = !isAmount && old?.added ? { ...old, added: old.added.slice(0, -1) } : undefined
      const sectionAfter = (keys: string) => format.read(typed!.text, typed!.section, keys)?.section
      const rest = earlier ? correctedKeys(earlier, sectionAfter) : (typed?.keys.slice(0, -1) ?? '')
      // Words that the field does not show are removed with the digits after them, but not with their last letter.
      const left = /\d/.test(rest) || isMeaningful(rest) || /\p{L}$/u.test(typed?.keys ?? '') ? rest : ''
      const { previous } = typed ?? {}
      if (!left && previous)
        return { ...state, ...format.read(previous.text, previous.section, previous.keys), typed: previous }
      const entry = typed?.keys && format.read(typed.text, typed.section, left)
      if (entry) {
        const { added, removed = 0 } = typed.correction ?? {}
        const correction = earlier?.added ? earlier : { left, removed: added ? 1 : removed + 1, added: '' }
        return { ...entry, isFinished: isAmount, typed: { ...typed, keys: left, correction } }
      }
      if (isAmount) return write(digits(Math.floor(Number(text) / 10)))
      // In an empty section, continues on the left, so that holding the key clears the field.
      return text === empty && section ? pressKey(format, move(section - 1), key) : write(empty)
    }
  }
  // Other characters separate, too: ";" is a typing error for ":" on an English keyboard.
  if (key.length !== 1 || (/\p{L}/u.test(key) && !letters?.test(key))) return undefined
  const before: TypedKeys = state.typed ?? { keys: '', text: state.text, section, isPointed: state.isPointed }
  const sectionAfter = (keys: string) => format.read(before.text, before.section, keys)?.section
  const correction = before.correction && { ...before.correction, added: before.correction.added + key }
  const keys = correction && !isAmount ? correctedKeys(correction, sectionAfter) : before.keys + key
  const inSection = { ...before, keys, correction }
  const whole = { ...inSection, section: 0 }
  const isMore = before.isPointed && /\d\D*\d\D*\d|\d\D+\d|\p{L}/u.test(keys)
  const attempts = [
    // "1503", "5.3" and "5 March" are a date, even after a click on the month.
    ...(isMore && isValid(completed(format, { ...state, typed: whole })) ? [whole] : []),
    inSection,
    // "30." does not fit into the year. With a separator, the user is typing a whole date, whichever section is
    // selected.
    ...(SEPARATOR.test(keys) ? [whole] : []),
    // The section is full, so the key starts it again.
    { keys: key, text: state.text, section, previous: state.typed },
  ]
  for (const typed of attempts) {
    const entry = format.read(typed.text, typed.section, typed.keys)
    if (entry) return { ...entry, typed }
  }
  return state
}
