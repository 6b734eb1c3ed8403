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
  /** After a tap, the user types the whole text. Phones do not show which section is selected. */
  isTappedWhole?: boolean
  /** Whether words belong to the number that follows them: "March", "half past". */
  precedesNumber?: (words: string) => boolean
  /** Whether more must follow the keys, although the text is valid. */
  isBeginning?: (keys: string) => boolean
  /** Finds the keys in a pasted text, which can contain more. */
  find?: (pasted: string) => string | undefined
  /**
   * Set for durations: the value is never empty, each digit is reported at once, and Backspace removes single digits.
   */
  isAmount?: boolean
}

export interface Entry {
  text: string
  /** The selected section. */
  section: number
  /** The last key has completed the entry. If the text is valid, it can be reported. */
  isFinished: boolean
}

export const digits = (value: number, length = 2) => String(value).padStart(length, '0')

/** Wraps around at both ends: 31 + 1 = 1. */
export const wrap = (value: number, first: number, count: number) =>
  ((((value - first) % count) + count) % count) + first

/**
 * Reads digits into sections, each with a highest number. A section ends with a separator, or with a digit that no
 * longer fits: "532027" is the fifth of March. The entry is only finished with its last section, so that a change from
 * 8:50 to 9:10 does not report 9:50.
 */
export const readSections =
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

/** The position of a section in the text. */
export function sectionRange({ blank, splitter }: SectionFormat, section: number) {
  const before = blank.split(splitter).slice(0, section).join(splitter)
  const start = section ? before.length + 1 : 0
  return { start, end: start + (blank.split(splitter)[section]?.length ?? 0) }
}

/** Whether a text has the sections of the format. Otherwise it is one that could not be read, shown as typed. */
export const hasSections = ({ blank }: SectionFormat, text: string) =>
  text.replace(/\d/g, '_') === blank.replace(/\d/g, '_')

/** A caret directly before a separator belongs to the section on its left. */
export const sectionAt = ({ blank, splitter }: SectionFormat, caret: number) =>
  blank.slice(0, caret).split(splitter).length - 1
