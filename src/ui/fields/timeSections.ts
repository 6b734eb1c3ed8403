import { digits, readSections, type SectionFormat, wrap } from './sectionFormat.ts'
import { readTyped } from './typedKeys.ts'

const readTime = readSections('__:__', ':', [24, 59])
/** The end of a period: "9:30-10:30", "9-10:30", "9 bis 10", "9 - 10", "9 Uhr bis 10 Uhr". */
const END_OF_PERIOD = /((?<=\d[:.,]?\d\d|\d |([ap]m|uhr|\d ?h) ?)([-–]|bis|to)|(?<=\d)[-–](?=\d\d?[:.])).*$/i
const SECONDS = /(?<=\d:\d\d):.*$/
/** "9-11", "22-6" and "2-4 pm" are periods, too, but "9-30" is half past nine. */
const HOURS = /^(\d\d?) ?[-–] ?(\d\d?)( ?(?:[ap]\.?m\.?|uhr|h))?$/iu
const withoutEnd = (keys: string) =>
  keys
    .replace(SECONDS, '')
    .replace(HOURS, (whole, from, to, unit = '') => {
      const isLater = Number(to) > Number(from)
      if (Number(to) > 24 || (!isLater && !unit && to.length === 2)) return whole
      // "11-12 pm" and "11-1 pm" begin in the morning.
      return isLater && to !== '12' ? from + unit : from
    })
    .replace(END_OF_PERIOD, '')

/** "45m" and "1.5h" are no times of day. */
const DURATION = /^\s*(2[5-9]|[3-9]\d|\d+[.,]\d) ?\p{L}/u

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
  const minutes = MINUTES_BEFORE_HOUR[name]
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
    // "+2" is a number of hours.
    if (!words || /^\s*\+/.test(keys) || (!section && DURATION.test(keys))) return undefined
    // "230 pm" has no leading zero.
    const time = words.firstHour === undefined ? keys : words.time.replace(/^(\d)(\d\d)$/, '$1:$2')
    // "14 Uhr" is the full hour. Digits alone only replace the hour, and keep the minutes.
    const isWhole = !section && (keys !== allKeys || /\p{L}/u.test(keys))
    const entry = readTime(isWhole ? '__:00' : text, section, time)
    if (!entry) return undefined
    const read = entry.text.replace(/^\d\d/, (hour) => hourOfDay(hour, words.firstHour))
    if (!words.minutes) return { ...entry, text: read }
    const minutes = wrap(Number(read.slice(0, 2)) * 60 + words.minutes, 0, 24 * 60)
    return { ...entry, text: `${digits(Math.floor(minutes / 60))}:${digits(minutes % 60)}` }
  },
  precedesNumber: (words) =>
    [...Object.keys(MINUTES_BEFORE_HOUR), ...WITHOUT_MEANING].some(
      (known) => known && words.toLowerCase().includes(known),
    ),
  step: (section, value, by) => digits(wrap(value + by, 0, section === 0 ? 24 : 60)),
  isValid: (text) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text),
  // "8" is eight o'clock. A missing hour is not completed to midnight.
  complete: (text) => text.replace(/(?<=\d:)__$/, '00'),
}

/** For a time that the program proposes, such as the current minute: "8" is eight o'clock, not 8:47. */
export const proposedTimeSections: SectionFormat = {
  ...timeSections,
  read: (text, section, ...keys) => timeSections.read(section ? text : '__:00', section, ...keys),
}

/** The end of a typed period, such as "8-12". The field of the start only reads its beginning. */
export function endOfPeriod(keys: string) {
  const [, end] = (withoutEnd(keys) !== keys && /(?:[-–]|bis|to)(.*)$/i.exec(keys)) || []
  return end && readTyped(timeSections, end)
}
