import { DateTime } from 'luxon'
import { parseLocaleDate } from '../../i18n/dates.ts'

/** A text made of sections of two or four digits, such as a date. There is no free text: every key works on one section. */
export interface SectionMask {
  /** The empty text, with a placeholder for each digit. */
  blank: string
  splitter: string
  /** What the text becomes when keys are typed from a section on; undefined when they do not fit there. */
  read: (text: string, section: number, keys: string) => Entry | undefined
  /** What a section shows after a step up or down. 0 means that nothing has been typed yet. */
  step: (section: number, value: number, by: number) => string
  isValid: (text: string) => boolean
  /** What an entry left half finished stands for; `isNew` when it was typed into an empty field. */
  complete?: (text: string, isNew: boolean) => string
  /** An amount is never empty: it counts from the first digit on, and loses them one by one. */
  isAmount?: boolean
}

interface Entry {
  text: string
  /** The selected section. */
  section: number
  /** The last key finished the entry: the text can be handed on when it is valid. */
  isFinished: boolean
}

export interface MaskState extends Entry {
  /** The keys typed since a section was selected, and what they are read into. */
  typed?: { keys: string; text: string; section: number }
}

const SEPARATOR = /[.,:/-]/
const digits = (value: number, length = 2) => String(value).padStart(length, '0')

/** Running over an end starts at the other one: 31 + 1 = 1. */
const wrap = (value: number, first: number, count: number) => ((((value - first) % count) + count) % count) + first

/**
 * Reads digits into sections, each with a highest number. Where no separator ends a section, it ends with the digit that
 * cannot go on it: "532027" is the fifth of March. Nothing is handed on before the last section is full: on the way from
 * 8:50 to 9:10 nobody has meant 9:50.
 */
const readSections =
  (blank: string, splitter: string, highest: number[]): SectionMask['read'] =>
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
        if (section === last || (from && Number(run) > highest[section]!)) return undefined
        write(run)
        end()
        continue
      }
      for (const digit of run) {
        if (isFinished) return undefined
        if (Number(typed + digit) > highest[section]!) end()
        write(typed + digit)
        if (typed.length === places[section]!.length || Number(`${typed}0`) > highest[section]!) end()
      }
      if (separator && typed) end()
    }
    return { text: sections.join(splitter), section, isFinished }
  }

export const dateMask: SectionMask = {
  blank: '__.__.____',
  splitter: '.',
  read: readSections('__.__.____', '.', [31, 12, 9999]),
  step: (section, value, by) => {
    if (section === 2) return digits(value ? value + by : new Date().getFullYear(), 4)
    return digits(value ? wrap(value + by, 1, section === 0 ? 31 : 12) : 1)
  },
  isValid: (text) => parseLocaleDate(text, 'dd.MM.yyyy').isValid,
  // People write the year as our lists show it, or not at all: "24" is 2024.
  complete: (text, isNew) =>
    text.replace(/\.(\d\d)__$/, '.20$1').replace(/(?<=\d\.)____$/, isNew ? String(new Date().getFullYear()) : '____'),
}

/** A day in the past, such as a birthday: "75" is 1975, and no year can be guessed. */
export const pastDateMask: SectionMask = {
  ...dateMask,
  complete: (text) => {
    const date = dateMask.complete!(text, false)
    return date !== text && parseLocaleDate(date, 'dd.MM.yyyy') > DateTime.now()
      ? date.replace(/20(?=\d\d$)/, '19')
      : date
  },
}

const readTime = readSections('__:__', ':', [24, 59])

export const timeMask: SectionMask = {
  blank: '__:__',
  splitter: ':',
  read: (...typed) => {
    const entry = readTime(...typed)
    return entry && { ...entry, text: entry.text.replace(/^24/, '00') }
  },
  step: (section, value, by) => digits(wrap(value + by, 0, section === 0 ? 24 : 60)),
  isValid: (text) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text),
  // "8" is eight o'clock, and nothing at all is no time: midnight is typed.
  complete: (text) => (/\d/.test(text) ? text.replaceAll('__', '00') : text),
}

/** Up to 99 hours and 59 minutes. "8" and "12" are hours, "130" and "1:30" have minutes, "1,5" is an hour and a half. */
export const durationMask: SectionMask = {
  blank: '00:00',
  splitter: ':',
  read: (text, section, keys) => {
    if (!/\d/.test(keys)) return { text, section, isFinished: false }
    const typed = section ? /^()()(\d{1,2})$/.exec(keys) : /^(\d{0,2})([.,:/-]?)(\d\d|(?<=\D)\d?|)$/.exec(keys)
    if (!typed) return undefined
    const [, hours, separator = '', rest = ''] = typed
    // After a comma one digit is tenths of an hour; two are minutes, unless there are no such minutes.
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
  // What goes beyond an end changes nothing.
  step: (section, value, by) => digits(Math.min(Math.max(value + by, 0), section === 0 ? 99 : 59)),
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
export function readPasted({ blank, read, isValid, complete }: SectionMask, pasted: string) {
  const keys = pasted.trim()
  const entry = /^[\d.,:/-]*\d[\d.,:/-]*$/.test(keys) ? read(blank, 0, keys) : undefined
  const text = entry && (complete?.(entry.text, true) ?? entry.text)
  return text && isValid(text) ? text : undefined
}

/** What a key does to the text; undefined for keys that are none of ours. */
export function pressKey(mask: SectionMask, state: MaskState, key: string): MaskState | undefined {
  const { blank, splitter, step, isAmount = false } = mask
  const sections = state.text.split(splitter)
  const { section } = state
  const text = sections[section] ?? ''
  const empty = blank.split(splitter)[section] ?? ''
  const last = sections.length - 1

  const move = (to: number): MaskState => ({
    text: state.text,
    section: Math.min(Math.max(to, 0), last),
    isFinished: false,
  })
  const write = (next: string, isFinished = isAmount): MaskState => ({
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
    // From the hours to the minutes, from there on to the next field.
    case 'Tab':
      return isAmount && section < last ? move(section + 1) : undefined
    case 'Backspace':
      if (isAmount) return write(digits(Math.floor(Number(text) / 10)))
      // A second press goes on to the left, so that holding the key empties the field.
      return text === empty && section ? pressKey(mask, move(section - 1), key) : write(empty)
  }
  if (key.length !== 1 || !(SEPARATOR.test(key) || /\d/.test(key))) return undefined
  const before = state.typed ?? { keys: '', text: state.text, section }
  const keys = before.keys + key
  const attempts = [
    { ...before, keys },
    // "30." is no year: whoever types a whole date means all of it, whichever section is selected.
    ...(SEPARATOR.test(keys) ? [{ ...before, keys, section: 0 }] : []),
    // What is full is written anew.
    { keys: key, text: state.text, section },
  ]
  for (const typed of attempts) {
    const entry = mask.read(typed.text, typed.section, typed.keys)
    if (entry) return { ...entry, typed }
  }
  return state
}
