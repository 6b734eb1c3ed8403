import { digits, type SectionFormat } from './sectionFormat.ts'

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
