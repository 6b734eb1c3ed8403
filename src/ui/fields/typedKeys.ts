import { digits, type Entry, hasSections, type SectionFormat } from './sectionFormat.ts'

export interface SectionState extends Entry, Pick<TypedKeys, 'clicked'> {
  typed?: TypedKeys
  /** The state before the last key. Backspace returns to it. */
  undo?: SectionState
}

/** The keys typed since a section was selected, and the text and section that they are entered into. */
interface TypedKeys {
  keys: string
  /** Digits before these keys, which the user has typed again: "2026" in "20262027". */
  replaced?: string
  text: string
  section: number
  correction?: Correction
  /** The section that was selected with a click. The user may also type the whole text there. */
  clicked?: number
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

/** The text when the user goes to another section: "5.1." gets its year, because no more keys follow. */
export function settledText(format: SectionFormat, state: SectionState) {
  const { typed } = state
  const text = typed && completed(format, state)
  if (!text || format.isValid(text)) return text || state.text
  // A day alone stays in its section, until the user fills in the others.
  const isPart = !typed.replaced && !!format.read(typed.text, typed.section, typed.keys, true)
  return isPart || hasSections(format, text) ? state.text : text
}

/** Returns to the state before the last key, and remembers the correction. */
function takeBack({ precedesNumber, isAmount = false }: SectionFormat, state: SectionState, before: SectionState) {
  const { keys, correction, ...place } = before.typed ?? { keys: '', ...before }
  // Words that the field does not show are removed with the digits after them, but not with their last letter.
  const left = /\d/.test(keys) || precedesNumber?.(keys) || /\p{L}$/u.test(state.typed?.keys ?? '') ? keys : ''
  const { added, removed = 0 } = state.typed?.correction ?? {}
  const typed: TypedKeys = {
    text: place.text,
    section: place.section,
    clicked: place.clicked,
    keys: left,
    // The keys after an earlier correction can still be read in both ways.
    correction: correction?.added ? correction : { left, removed: added ? 1 : removed + 1, added: '' },
  }
  return { ...before, isFinished: isAmount, typed }
}

/** Applies a key to the text. Returns undefined if the format does not handle the key. */
export function pressKey(format: SectionFormat, state: SectionState, key: string): SectionState | undefined {
  const { blank, splitter, step, isValid, isAmount = false } = format
  // In a text that could not be read, there is no section to go to.
  if (!hasSections(format, state.text) && /^(Arrow|Home|End)/.test(key)) return state
  const sections = state.text.split(splitter)
  const { section } = state
  const text = sections[section] ?? ''
  const empty = blank.split(splitter)[section] ?? ''
  const last = sections.length - 1

  const move = (to: number): SectionState => ({
    text: settledText(format, state),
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
    case 'Backspace':
      if (state.undo) return takeBack(format, state, state.undo)
      if (isAmount) return write(digits(Math.floor(Number(text) / 10)))
      // In an empty section, continues on the left, so that holding the key clears the field.
      if (text === empty && section && state.clicked === undefined) return pressKey(format, move(section - 1), key)
      // After a click, the user empties only this section, digit by digit.
      return { ...write(empty), clicked: state.clicked }
  }
  // Other characters separate, too: ";" is a typing error for ":" on an English keyboard.
  if (key.length !== 1) return undefined
  const { clicked } = state.typed ?? state
  const typedBefore: TypedKeys = state.typed ?? { keys: '', text: state.text, section, clicked }
  // After a click on the year, "150" is its beginning, but "1503" is a date.
  const before = { ...typedBefore, section: clicked ?? typedBefore.section }
  const sectionAfter = (keys: string) => format.read(before.text, before.section, keys)?.section
  const correction = before.correction && { ...before.correction, added: before.correction.added + key }
  const keys = correction && !isAmount ? correctedKeys(correction, sectionAfter) : before.keys + key
  const inSection = { ...before, keys, correction }
  const whole = { ...inSection, section: 0 }
  const isMore = clicked !== undefined && /\d\D*\d\D*\d|\d\D+\d|\d.*\p{L}|\p{L}.*\d/u.test(keys)
  const entry = format.read(before.text, before.section, keys)
  // After a click on the year, "2012" is that year, not 20 December.
  const isOwn = /^\d+$/.test(keys) && !!entry?.isFinished && isValid(entry.text)
  const isFull = /\d$/.test(before.keys) && /\d/.test(key) && state.isFinished
  const attempts = [
    // "1503", "5.3" and "5 March" are a date, even after a click on the month.
    ...(isMore && !isOwn && isValid(completed(format, { ...state, typed: whole })) ? [whole] : []),
    inSection,
    // "30." does not fit into the year. With a separator, or after a click, the user is typing a whole date, whichever
    // section is selected.
    ...(SEPARATOR.test(keys) || clicked !== undefined ? [whole] : []),
    // The section is full, so the digit starts it again.
    ...(isFull ? [{ keys: key, replaced: before.keys, text: state.text, section }] : []),
  ]
  for (const typed of attempts) {
    const entry = format.read(typed.text, typed.section, typed.keys)
    if (entry) return { ...entry, typed, undo: state }
  }
  // The keys make sense later, as in "5 Ja", or the field shows them when the user leaves.
  return { ...state, isFinished: false, typed: inSection, undo: state }
}

/**
 * The text after the user has left the field. "5.1." typed over an older date means the same as in an empty field: not
 * the older year. A single section, such as a day or an hour, only replaces itself. If the typed keys have no such
 * meaning as a whole, they stay as they are.
 */
export function completed(format: SectionFormat, { text, typed }: SectionState) {
  const { blank, splitter, read, isValid, complete, isAmount } = format
  if (!typed || !/[\p{L}\p{N}]/u.test(typed.keys)) return complete?.(text) ?? text
  const { keys, replaced = '', section, text: before } = typed
  // A single digit too many is a typing error, which the field shows: "9:300".
  const places = blank.length - blank.lastIndexOf(splitter) - 1
  if (replaced && !isAmount && keys.length < places) return replaced + keys
  const anew = section === 0 ? read(blank, 0, keys, true)?.text : undefined
  const whole = anew && /\d\D+\d/.test(anew) ? complete?.(anew, before) : undefined
  if (whole && isValid(whole)) return whole
  const changed = read(before, section, keys, true)?.text
  const full = changed && (complete?.(changed) ?? changed)
  return full && !full.includes('_') ? full : replaced + keys
}

/** The text after the user has left the field, if they had typed other keys. */
export function readInstead(format: SectionFormat, { text, section, typed }: SectionState, keys: string) {
  const { clicked } = typed ?? {}
  const from = clicked ?? typed?.section ?? section
  let state: SectionState = { text: typed?.text ?? text, section: from, clicked, isFinished: false }
  for (const key of keys) state = pressKey(format, state, key) ?? state
  return completed(format, state)
}

/** Reads what was typed into an ordinary input. Returns undefined if it is not complete or not valid. */
export function readTyped(format: SectionFormat, keys: string) {
  const [text, section] = [format.blank, 0]
  const read = completed(format, { text, section, isFinished: false, typed: { keys, text, section } })
  return format.isValid(read) ? read : undefined
}

/**
 * Converts pasted text if it could have been typed: "5.3.26" as well as "05.03.2026". It can end with the unit that is
 * shown beside times and durations.
 */
export function readPasted({ blank, read, isValid, complete, find }: SectionFormat, pasted: string, over = blank) {
  const keys = find?.(pasted) ?? pasted.trim().replace(/\s(h|Uhr)$/, '')
  const entry = /^[\d.,:/-]*\d[\d.,:/-]*$/.test(keys) ? read(blank, 0, keys, true) : undefined
  const text = entry && (complete?.(entry.text, over) ?? entry.text)
  return text && isValid(text) ? text : undefined
}
