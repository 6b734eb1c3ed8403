import { parseLocaleDate } from '../../i18n/dates.ts'

/** A text made of sections of two or four digits, such as a date. There is no free text: every key works on one section. */
export interface SectionMask {
  /** The empty text, with a placeholder for each digit. */
  blank: string
  splitter: string
  /** What a section shows for a number, moved up or down. 0 means that nothing has been typed yet. */
  fit: (section: number, value: number, by?: number) => string
  isValid: (text: string) => boolean
  /** What an entry left half finished stands for. */
  complete?: (text: string) => string
  /** An amount is never empty: it counts from the first digit on, and loses them one by one. */
  isAmount?: boolean
}

export interface MaskState {
  text: string
  /** The selected section. */
  section: number
  /** The next digit is the second one of a section of two. */
  isHalfTyped: boolean
  /** The last key finished the entry: the text can be handed on when it is valid. */
  isFinished: boolean
}

const digits = (value: number, length: number) => String(value).padStart(length, '0')

/** Running over an end starts at the other one: 31 + 1 = 1. */
const wrap = (value: number, first: number, count: number) => ((((value - first) % count) + count) % count) + first

export const dateMask: SectionMask = {
  blank: '__.__.____',
  splitter: '.',
  fit: (section, value, by = 0) => {
    if (section === 2) return digits(value ? value + by : new Date().getFullYear(), 4)
    return digits(value ? wrap(value + by, 1, section === 0 ? 31 : 12) : 1, 2)
  },
  isValid: (text) => parseLocaleDate(text, 'dd.MM.yyyy').isValid,
  // People write the year as our lists show it: "24" is 2024.
  complete: (text) => text.replace(/\.(\d\d)__$/, '.20$1'),
}

export const timeMask: SectionMask = {
  blank: '__:__',
  splitter: ':',
  fit: (section, value, by = 0) => digits(wrap(value + by, 0, section === 0 ? 24 : 60), 2),
  isValid: (text) => !text.includes('_'),
  // "8" is eight o'clock, and nothing at all is no time: midnight is typed.
  complete: (text) => (/\d/.test(text) ? text.replaceAll('__', '00') : text),
}

/** Up to 99 hours and 59 minutes. What goes beyond that changes nothing, and a digit too many begins anew. */
export const durationMask: SectionMask = {
  blank: '00:00',
  splitter: ':',
  fit: (section, value, by = 0) => {
    const most = section === 0 ? 99 : 59
    const next = value + by
    return digits(by ? (next < 0 || next > most ? value : next) : value > most ? value % 10 : value, 2)
  },
  isValid: () => true,
  isAmount: true,
}

/** Where a section stands in the text. */
export function sectionRange({ blank, splitter }: SectionMask, section: number) {
  const before = blank.split(splitter).slice(0, section).join(splitter)
  const start = section ? before.length + 1 : 0
  return { start, end: start + (blank.split(splitter)[section]?.length ?? 0) }
}

/** A caret just before a splitter belongs to the section on its left. */
export const sectionAt = ({ blank, splitter }: SectionMask, caret: number) =>
  blank.slice(0, caret).split(splitter).length - 1

/** A text from elsewhere, if it could have been typed here: "5.3.26" as well as "05.03.2026". */
export function readPasted({ blank, splitter, fit, isValid, complete }: SectionMask, pasted: string) {
  const places = blank.split(splitter)
  const sections = pasted.trim().split(splitter)
  if (sections.length !== places.length || !sections.every((text) => /^\d+$/.test(text))) return undefined
  const written = sections
    .map((text, section) => (places[section]!.length === 2 ? text.padStart(2, '0') : text.padEnd(4, '_')))
    .join(splitter)
  const text = complete?.(written) ?? written
  const isKept = text.split(splitter).every((digits, section) => fit(section, Number(digits)) === digits)
  return isKept && isValid(text) ? text : undefined
}

/** What a key does to the text; undefined for keys that are none of ours. */
export function pressKey(mask: SectionMask, state: MaskState, key: string): MaskState | undefined {
  const { blank, splitter, fit, isAmount = false } = mask
  const sections = state.text.split(splitter)
  const { section } = state
  const text = sections[section] ?? ''
  const empty = blank.split(splitter)[section] ?? ''
  const last = sections.length - 1

  const move = (to: number): MaskState => ({
    ...state,
    section: Math.min(Math.max(to, 0), last),
    isHalfTyped: false,
    isFinished: false,
  })
  const write = (next: string, change: Partial<MaskState> = {}): MaskState => ({
    text: sections.with(section, next).join(splitter),
    section,
    isHalfTyped: false,
    isFinished: isAmount,
    ...change,
  })
  // On the way from 8:50 to 9:10 nobody has meant 9:50, nor what would follow from it.
  const finish = (next: string) =>
    write(next, { section: Math.min(section + 1, last), isFinished: isAmount || section === last })
  const step = (by: number) => write(fit(section, Number(text) || 0, by), { isFinished: true })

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
      return step(1)
    case 'ArrowDown':
      return step(-1)
    // From the hours to the minutes, from there on to the next field.
    case 'Tab':
      return isAmount && section < last ? move(section + 1) : undefined
    case 'Backspace':
      if (isAmount) return write(digits(Math.floor(Number(text) / 10), 2))
      // A second press goes on to the left, so that holding the key empties the field.
      return text === empty && section ? pressKey(mask, move(section - 1), key) : write(empty)
  }
  // "5." means the fifth. After two digits the next section is already selected.
  if (/^[.,:/-]$/.test(key)) return state.isHalfTyped ? finish(fit(section, Number(text))) : move(section)
  if (!/^\d$/.test(key)) return undefined
  if (empty.length === 2)
    return state.isHalfTyped
      ? finish(fit(section, Number(text.slice(1) + key)))
      : write(`0${key}`, { isHalfTyped: true })
  // A year: a filled one is written anew from its first digit on.
  const place = Math.max(text.indexOf('_'), 0)
  const year = text.slice(0, place) + key + empty.slice(place + 1)
  return year.includes('_') ? write(year) : finish(year)
}
