import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { DateTime } from 'luxon'
import { useForm } from 'react-hook-form'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { dayOf } from '../../i18n/dates.ts'
import { setLanguage } from '../../i18n/texts.ts'
import { DateTimeInput } from './DateTimeInput.tsx'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 24, 9) }))
afterEach(() => void vi.useRealTimers())

/** Touch keyboards send no key names, only the characters. */
function typeByTouch(text: string) {
  for (const data of text) {
    const input = document.activeElement as HTMLInputElement
    const inputType = data === '⌫' ? 'deleteContentBackward' : 'insertText'
    fireEvent.input(input, { target: { value: input.value + data }, inputType, data })
  }
}

/** Types the keys into a field of each kind, with ⌫ for Backspace. Returns what is stored, and "marked" if a field says that it is wrong. */
async function typeInAll(keys: string) {
  let form!: ReturnType<typeof useForm<Record<string, string>>>
  // Not as the fields write it: a form has no change if the old date returns.
  const written = (moment: string) => DateTime.fromISO(moment).toFormat("yyyy-MM-dd'T'HH:mm:ssZZ")
  const defaultValues = {
    day: '',
    storedDay: written('2026-12-24'),
    moment: '',
    storedMoment: written('2026-12-24T10:15'),
  }
  function Form() {
    form = useForm<Record<string, string>>({ defaultValues })
    return Object.keys(defaultValues).map((name) => (
      <div key={name} data-testid={name}>
        <DateTimeInput {...form.register(name)} withTime={/moment/i.test(name)} />
      </div>
    ))
  }
  render(<Form />)
  const user = userEvent.setup({ delay: null })
  const results: Record<string, string> = {}
  for (const [name, before] of Object.entries(defaultValues)) {
    // Without queries by role, which would take most of the time.
    const fields = () => [...screen.getByTestId(name).querySelectorAll<HTMLInputElement>('input:not([hidden])')]
    act(() => fields()[0]!.focus())
    if (before) await user.keyboard(keys.replaceAll('⌫', '{Backspace}').replaceAll('⇠', '{ArrowLeft}'))
    else typeByTouch(keys)
    act(() => (document.activeElement as HTMLElement).blur())
    const value = form.getValues(name)!
    expect(document.querySelector('[role=dialog]')).toBeNull()
    const isMarked = fields().some((field) => field.ariaInvalid === 'true')
    const stored = /moment/i.test(name) ? value && DateTime.fromISO(value).toFormat("yyyy-MM-dd'T'HH:mm") : dayOf(value)
    results[name] = [(!isMarked || value !== before) && stored, isMarked && 'marked'].filter(Boolean).join(' ')
  }
  return results
}

const MARKED = 'marked'

describe.each(['de', 'en'] as const)('in a program in the language "%s"', (language) => {
  beforeAll(() => setLanguage(language))
  afterAll(() => setLanguage('de'))

  it.each<[keys: string, day: string, time?: string]>([
    // Day and month
    ['5.1.', '2027-01-05'],
    ['5.1', '2027-01-05'],
    ['0501', '2027-01-05'],
    ['5 1', '2027-01-05'],
    ['5. 1.', '2027-01-05'],
    ['5,1,', '2027-01-05'],
    ['5/1', '2027-01-05'],
    // The next such day, or the last one if that was recently
    ['1.7.', '2027-07-01'],
    ['23.9.', '2027-09-23'],
    ['24.9.', '2026-09-24'],
    // With a year
    ['5.1.28', '2028-01-05'],
    ['5.1.14', '2014-01-05'],
    ['050128', '2028-01-05'],
    ['5.1.2028', '2028-01-05'],
    ['05012028', '2028-01-05'],
    ['532027', '2027-03-05'],
    ['5. 1. 28', '2028-01-05'],
    ['5 1 28', '2028-01-05'],
    ['5. 1. 25', '2025-01-05'],
    ['5.1. 2028', '2028-01-05'],
    ['5. 1. 1975', '1975-01-05'],
    ['29.2. 28', '2028-02-29'],
    ['5.1.20262027', '2027-01-05'],
    ['2027-01-05', '2027-01-05'],
    ['2027/1/5', '2027-01-05'],
    ['20270105', '2027-01-05'],
    ['20122026', '2026-12-20'],
    // With a time
    ['5.1. 14', '2027-01-05', '14'],
    ['5. 1. 14', '2027-01-05', '14'],
    ['5 1 14', '2027-01-05', '14'],
    ['5.1. 14 Uhr', '2027-01-05', '14:00'],
    ['5.1. 9', '2027-01-05', '09'],
    ['5.1 9:30', '2027-01-05', '09:30'],
    ['22.12 14:05', '2026-12-22', '14:05'],
    ['8.1.27 9:30', '2027-01-08', '09:30'],
    ['5.1. 9:30', '2027-01-05', '09:30'],
    ['5. 1. 9:30', '2027-01-05', '09:30'],
    ['5.1. 9.30', '2027-01-05', '09:30'],
    ['5.1. 930', '2027-01-05', '09:30'],
    ['5.1. 0930', '2027-01-05', '09:30'],
    ['5.1. 1430', '2027-01-05', '14:30'],
    ['0501 14:00', '2027-01-05', '14:00'],
    ['501 14', '2027-01-05', '14'],
    ['28.12.2026 14', '2026-12-28', '14'],
    ['28.12.2026 0930', '2026-12-28', '09:30'],
    ['28.12.2026, 9:30', '2026-12-28', '09:30'],
    ['28.12.26 1630', '2026-12-28', '16:30'],
    ['5. 1. 28 930', '2028-01-05', '09:30'],
    ['5. 1. 2028 9', '2028-01-05', '09'],
    ['5. 1. 28, 9', '2028-01-05', '09'],
    ['050128, 9', '2028-01-05', '09'],
    ['Jan 5, 9', '2027-01-05', '09'],
    ['5.1. um 9⌫10', '2027-01-05', '10:00'],
    ['5.1. 14;⌫:30', '2027-01-05', '14:30'],
    ['5.1. halb 8⌫9', '2027-01-05', '08:30'],
    ['20270105 14:00', '2027-01-05', '14:00'],
    ['5.1. 2:30 pm', '2027-01-05', '14:30'],
    ['5.1. 2:30 p.m.', '2027-01-05', '14:30'],
    ['5.1. 230pm', '2027-01-05', '14:30'],
    ['5.1. 2 pm', '2027-01-05', '14:00'],
    ['5.1. 12:30 am', '2027-01-05', '00:30'],
    ['5.1. 11:15 AM', '2027-01-05', '11:15'],
    ['5.1.9:30', '2027-01-05', '09:30'],
    ['5.1,9:30', '2027-01-05', '09:30'],
    ['28.12.,14:30', '2026-12-28', '14:30'],
    // With the end of a period
    ['5.1. 9:30-10:30', '2027-01-05', '09:30'],
    ['5.1. 9 bis 10 Uhr', '2027-01-05', '09:00'],
    ['5.1. 9 Uhr bis 10 Uhr', '2027-01-05', '09:00'],
    ['5.1. 14-16 Uhr', '2027-01-05', '14:00'],
    ['5.1. 2-4 pm', '2027-01-05', '14:00'],
    ['5.1. 11-1 pm', '2027-01-05', '11:00'],
    ['5.1. 2 pm - 4 pm', '2027-01-05', '14:00'],
    ['5.1. 9:30–10:30', '2027-01-05', '09:30'],
    ['5.1. 9-30', '2027-01-05', '09:30'],
    ['5.1. 9-11', '2027-01-05', '09:00'],
    ['5.1. 22-6', '2027-01-05', '22:00'],
    ['5.1. 2pm-4pm', '2027-01-05', '14:00'],
    ['5.1. 2-4 pm', '2027-01-05', '14:00'],
    ['5.1. 14-16 Uhr', '2027-01-05', '14:00'],
    ['5.1. 11-12 pm', '2027-01-05', '11:00'],
    ["5.1. 5 o'clock", '2027-01-05', '05:00'],
    ['5.1. 1430 hrs', '2027-01-05', '14:30'],
    ['5.1. 12 noon', '2027-01-05', '12:00'],
    ['Jan 5-7', '2027-01-05'],
    ['5.1. 9.15-10', '2027-01-05', '09:15'],
    ['5.1. 14:30:00', '2027-01-05', '14:30'],
    ['28.12.-30.12.', '2026-12-28'],
    ['5.1.2027-7.1.2027', '2027-01-05'],
    // With words
    ['Mo, 28.12.', '2026-12-28'],
    ['Mo 28.12.', '2026-12-28'],
    ['am 28.12.', '2026-12-28'],
    ['28.12. 9:30 Uhr', '2026-12-28', '09:30'],
    ['28.12. um 9:30', '2026-12-28', '09:30'],
    ['28.12. 12 Uhr mittags', '2026-12-28', '12:00'],
    ['28.12. 3 nachmittags', '2026-12-28', '15:00'],
    ['28.12. 8 Uhr abends', '2026-12-28', '20:00'],
    ['28.12. 12 Uhr nachts', '2026-12-28', '00:00'],
    ['28.12. 9 Uhr 30', '2026-12-28', '09:30'],
    ['28.12. halb 9', '2026-12-28', '08:30'],
    ['28.12. um halb 10', '2026-12-28', '09:30'],
    ['28.12. viertel nach 9', '2026-12-28', '09:15'],
    ['28.12. viertel vor 1 nachmittags', '2026-12-28', '12:45'],
    ['28.12. half past 8 pm', '2026-12-28', '20:30'],
    // With the name of the month
    ['5 Jan 2027', '2027-01-05'],
    ['5. Januar 2027', '2027-01-05'],
    ['5. Jan.', '2027-01-05'],
    ['5 Jan', '2027-01-05'],
    ['5-Jan-14', '2014-01-05'],
    ['Jan 5, 2027', '2027-01-05'],
    ['January 15', '2027-01-15'],
    ['Tuesday, January 5th, 2027', '2027-01-05'],
    ['5th of January 2027', '2027-01-05'],
    ['5 Mar 27', '2027-03-05'],
    ['5. März 28', '2028-03-05'],
    ['31 Okt', '2026-10-31'],
    ['5 Dec 2:30 pm', '2026-12-05', '14:30'],
    ['2027 Jan 5', '2027-01-05'],
    ['Di, 5. Januar 2027', '2027-01-05'],
    ['Di 5 Jan', '2027-01-05'],
    ['am 5. 1. 27', '2027-01-05'],
    // With a corrected slip: only the wrong digit, or the whole number again
    ['18⌫9.12.', '2026-12-19'],
    ['KW 5⌫5.1.', '2027-01-05'],
    ['Mo 2⌫28.12.', '2026-12-28'],
    ['Jan 5⌫6', '2027-01-06'],
    ['18⌫19.12.', '2026-12-19'],
    ['1812⌫⌫⌫912', '2026-12-19'],
    ['1501⌫02', '2027-02-15'],
    ['15012027⌫28', '2028-01-15'],
    ['5.1. 1430⌫45', '2027-01-05', '14:45'],
    ['5.1.28⌫7', '2027-01-05'],
    ['5.1.2028⌫7', '2027-01-05'],
    ['5.1. 14⌫5:30', '2027-01-05', '15:30'],
    ['5.1. 14:15⌫30', '2027-01-05', '14:30'],
    ['5.1. 14:15⌫⌫30', '2027-01-05', '14:30'],
    ['5.1. 0930⌫⌫45', '2027-01-05', '09:45'],
    ['5.1. 930⌫⌫45', '2027-01-05', '09:45'],
    // No date
    ['KW 53', MARKED],
    ['KW 53 2026', MARKED],
    ['Q4 2026', MARKED],
    ['Jna 5', MARKED],
    ['5. Jna 2027', MARKED],
    ['5 Jna 2027', MARKED],
    ['5. Foo', MARKED],
    ['5 Foo', MARKED],
    ['5 Ja', MARKED],
    ['29.2. 27', MARKED],
    ['31 Feb 2027', MARKED],
    ['31 2 2027', MARKED],
    ['Jan 2027', MARKED],
    ['31. Feb.', MARKED],
    ['31.2.', MARKED],
    ['31.11.', MARKED],
    ['29.2.', MARKED],
    ['29.2. 12', MARKED],
    ['31.2. 1012', MARKED],
    ['32.1. 14', MARKED],
    ['12/24/2026', MARKED],
    ['5127', MARKED],
    ['5.1.20227', MARKED],
    ['5.1.1850', MARKED],
    ['5.1.2202', MARKED],
    ['5.1.0930', MARKED],
    ['5.1.9:75', MARKED],
  ])('"%s" means %s %s', async (keys, day, time = '') => {
    const withTime = (stored: string) => {
      if (day === MARKED) return day
      return `${day}T${time.length === 2 ? time + stored.slice(2) : time || stored}`
    }
    // A field without a time has no place for it.
    const onlyDay = time ? MARKED : day
    expect(await typeInAll(keys)).toEqual({
      day: onlyDay,
      storedDay: onlyDay,
      moment: withTime('00:00'),
      storedMoment: withTime('10:15'),
    })
  })
})

it.each([
  // Typed over a date, a day alone keeps the month and year.
  ['5', MARKED, '2026-12-05', MARKED, '2026-12-05T10:15'],
  ['8 9:30', MARKED, MARKED, MARKED, '2026-12-08T09:30'],
  ['8 14', MARKED, MARKED, MARKED, '2026-12-08T14:15'],
  // Where a time can follow, four digits are only a year if it is near.
  ['5.1. 2045', '2045-01-05', '2045-01-05', '2027-01-05T20:45', '2027-01-05T20:45'],
  ['5.1. 2030', '2030-01-05', '2030-01-05', '2027-01-05T20:30', '2027-01-05T20:30'],
  ['5.1. 45m', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  ['5.1. 25:00', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  ['5.1. 9:75', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  // Touch keyboards, which type into the empty fields here, have no arrow keys.
  ['5.1.⇠2', MARKED, '2027-02-05', MARKED, '2027-02-05T10:15'],
  ['31.2.27⇠3 9:30', MARKED, MARKED, MARKED, '2027-03-31T09:30'],
  // Words that are not known
  ['5.1. 10 vor 9', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  ['5.1. halb neun', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  ['5.1. 9 Foo', MARKED, MARKED, '2027-01-05T00:00 marked', '2027-01-05T10:15 marked'],
  ['31 Nov 2026 14:00', MARKED, MARKED, MARKED, MARKED],
])('what "%s" means depends on the field', async (keys, ...results) => {
  expect(Object.values(await typeInAll(keys))).toEqual(results)
})
