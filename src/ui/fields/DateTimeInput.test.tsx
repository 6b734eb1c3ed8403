import { act, cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { DateTime, Settings } from 'luxon'
import { useForm } from 'react-hook-form'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { DateTimeInput } from './DateTimeInput.tsx'
import { InlineCalendar } from './InlineCalendar.tsx'
import { createOpenEntries, OpenEntriesContext } from './openEntry.ts'

const at = (text: string) => DateTime.fromISO(text).toFormat("yyyy-MM-dd'T'HH:mm:ss.SSSZZ")
afterEach(() => {
  vi.useRealTimers()
  Settings.defaultZone = 'system'
})

let form: ReturnType<typeof useForm<{ due: string }>>

function show(due: string, props: object = {}) {
  function Form() {
    form = useForm({ defaultValues: { due } })
    return (
      <>
        <DateTimeInput {...form.register('due')} dateLabel="Fällig" {...props} />
        <button type="button">weiter</button>
      </>
    )
  }
  render(<Form />)
  return userEvent.setup()
}
const date = () => screen.getByRole<HTMLInputElement>('textbox', { name: /^Fällig/ })
const time = () => screen.queryByRole<HTMLInputElement>('textbox', { name: /^Uhrzeit/ })
const selected = (input: HTMLInputElement) => input.value.slice(input.selectionStart ?? 0, input.selectionEnd ?? 0)

it('accepts a typed date, then a time', async () => {
  const user = show('')
  await user.tab()
  expect(date().value).toBe('__.__.____')
  await user.keyboard('15')
  expect([date().value, selected(date())]).toEqual(['15.__.____', '__'])
  await user.keyboard('032024')
  expect(form.getValues('due')).toBe(at('2024-03-15'))
  await user.tab()
  await user.keyboard('8:30')
  expect(form.getValues('due')).toBe(at('2024-03-15T08:30'))
})

it.each(['America/New_York', 'Asia/Tokyo'])('shows and keeps a day of the office in Berlin in %s', async (zone) => {
  Settings.defaultZone = zone
  const midnight = (day: string) => DateTime.fromISO(day, { zone: 'Europe/Berlin' }).toMillis()
  const user = show(at('2024-03-15T00:00+01:00'), { withTime: false })
  expect(date().value).toBe('15.03.2024')
  await user.tab()
  await user.keyboard('18')
  await user.tab()
  expect(date().value).toBe('18.03.2024')
  expect(DateTime.fromISO(form.getValues('due')).toMillis()).toBe(midnight('2024-03-18'))
  await user.click(date())
  await user.keyboard('{Home}05072024')
  expect(DateTime.fromISO(form.getValues('due')).toMillis(), 'in summer').toBe(midnight('2024-07-05'))
  act(() => form.setValue('due', ''))
  await user.click(date())
  await user.keyboard('19032024')
  expect(DateTime.fromISO(form.getValues('due')).toMillis()).toBe(midnight('2024-03-19'))
})

it('completes a year of two digits with the current century', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('01.03.25')
  await user.tab()
  expect(form.getValues('due')).toBe(at('2025-03-01T10:30'))
})

it.each([
  // An empty field gets the next such day, or the last one if that was recently.
  ['2026-12-24', '', '15.1.', '2027-01-15'],
  ['2027-01-04', '', '28.12.', '2026-12-28'],
  ['2027-01-04', '', '1.3.', '2027-03-01'],
  ['2026-12-24', '2026-03-15', '1.7.', '2027-07-01'],
  // A future date is replaced by the nearest such day to it.
  ['2026-12-24', '2027-10-05', '6.10.', '2027-10-06'],
  ['2026-12-24', '2027-11-30', '28.11.', '2027-11-28'],
  ['2026-12-24', '2028-01-10', '28.12.', '2027-12-28'],
  ['2026-12-24', '2027-03-15', '15.1.', '2027-01-15'],
  ['2026-12-24', '2026-12-28', '20.12.', '2026-12-20'],
  ['2026-12-24', '2026-12-28', '1.7.', '2027-07-01'],
])('on %s, a day without a year typed over "%s": %s is %s', async (now, stored, typed, day) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) })
  const user = show(stored && at(stored))
  await user.tab()
  await user.keyboard(typed)
  await user.tab()
  expect(form.getValues('due')).toBe(at(day))
})

it.each([
  ['a new day alone keeps the month', '5', '2026-12-05T10:15'],
  ['the arrow keys only change their section', '{ArrowRight}{ArrowUp}', '2026-01-24T10:15'],
  ['a new hour alone keeps the minutes', '{Tab}14', '2026-12-24T14:15'],
  ['a blank leads to the time', ' 9', '2026-12-24T09:15'],
  ['the arrow keys keep the minutes', '{Tab}{ArrowUp}', '2026-12-24T11:15'],
  ['a time follows the name of the month', '11 Jan{Tab}9{Tab}', '2027-01-11T09:15'],
  ['a time follows a month without Tab', '7 Jan{Tab}2 pm{Tab}', '2027-01-07T14:00'],
  ['corrected minutes are no year', '5.1. 14:15{Backspace}30', '2027-01-05T14:30'],
])('over an older value, %s', async (_, typed, moment) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-24') })
  const user = show(at('2026-12-24T10:15'))
  await user.tab()
  await user.keyboard(typed)
  await user.tab()
  expect(form.getValues('due')).toBe(at(moment))
})

it('keeps and marks a date that does not exist, and completes a partly typed day', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('31')
  expect([date().value, selected(date())]).toEqual(['31.02.2024', '02'])
  await user.tab()
  expect([date().value, date().ariaInvalid === 'true']).toEqual(['31.02.2024', true])
  expect(form.getValues('due')).toBe(at('2024-02-15T10:30'))
  act(() => form.setValue('due', at('2024-03-15T10:30')))
  expect([date().value, date().ariaInvalid === 'true']).toEqual(['15.03.2024', false])
  act(() => form.setValue('due', at('2024-02-15T10:30')))
  await user.tab({ shift: true })
  await user.keyboard('1')
  expect(form.getValues('due')).toBe(at('2024-02-15T10:30'))
  await user.tab()
  expect(form.getValues('due')).toBe(at('2024-02-01T10:30'))
})

it('accepts a time that a clock change skips today, and drops the seconds of the stored one', async () => {
  vi.useFakeTimers({
    toFake: ['Date'],
    now: DateTime.fromISO('2026-03-29T12:00', { zone: 'Europe/Berlin' }).toJSDate(),
  })
  Settings.defaultZone = 'Europe/Berlin'
  const user = show(at('2026-05-05T23:59:59.999'))
  await user.tab()
  await user.tab()
  await user.keyboard('0230')
  expect(form.getValues('due')).toBe(at('2026-05-05T02:30'))
})

it.each([
  ['an emptied hour', '{Backspace}'],
  ['an emptied time', '{Control>}a{/Control}{Delete}'],
])('restores the time after %s', async (_, keys) => {
  const user = show(at('2024-02-15T22:18'))
  await user.tab()
  await user.tab()
  await user.keyboard(keys)
  expect(time()?.value).toContain('__:')
  await user.tab()
  expect([time()?.value, form.getValues('due')]).toEqual(['22:18', at('2024-02-15T22:18')])
})

it('keeps and marks a date that it cannot read', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('{Control>}a{/Control}2026-02-30')
  await user.tab()
  expect([date().ariaInvalid === 'true', form.getValues('due')]).toEqual([true, at('2024-02-15T10:30')])
  await user.tab({ shift: true })
  await user.tab()
  expect(date().ariaInvalid === 'true', 'after a second visit').toBe(true)
})

it('completes the year before the day is corrected with a click', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20') })
  const user = show('', { withTime: false })
  await user.click(date())
  await user.keyboard('15.1.')
  await user.pointer({ target: date(), offset: 1, keys: '[MouseLeft]' })
  await user.keyboard('18{Tab}')
  expect(date().value).toBe('18.01.2027')
})

it('marks words that are no date', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  for (const [before, after] of [
    ['', ''],
    ['{Control>}a{/Control}{Delete}', ''],
    ['', '{ArrowRight}'],
  ]) {
    await user.click(date())
    await user.keyboard(`${before}next week${after}{Tab}`)
    expect([date().value, date().ariaInvalid === 'true']).toEqual(['next week', true])
  }
  await user.click(date())
  await user.tab()
  expect([date().value, date().ariaInvalid === 'true'], 'after a second visit').toEqual(['next week', true])
  await user.click(date())
  await user.keyboard('5.3.2024{Tab}')
  expect([date().value, date().ariaInvalid === 'true']).toEqual(['05.03.2024', false])
})

it('marks a date that turns out wrong in the field of the time, until it is corrected', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('5 Jna 2027')
  await user.tab()
  expect([date().value, date().ariaInvalid === 'true']).toEqual(['5 Jna 2027', true])
  expect([time()?.value, form.getValues('due')]).toEqual(['10:30', at('2024-02-15T10:30')])
  await user.click(date())
  await user.keyboard('{Control>}a{/Control}15.2.2024')
  await user.tab()
  expect([date().value, date().ariaInvalid === 'true']).toEqual(['15.02.2024', false])
})

it('can be cleared with the keyboard', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('{End}{Backspace}{Backspace}{Backspace}')
  expect(date().value).toBe('__.__.____')
  await user.tab()
  expect([date().value, time(), form.getValues('due')]).toEqual(['', null, ''])
})

it.each([
  ['letters', 'abc'],
  ['Delete', '{Delete}'],
])('ignores %s', async (_, keys) => {
  const user = show(at('2024-02-15'))
  await user.tab()
  await user.keyboard(keys)
  await user.paste('nächste Woche, 9:30')
  expect(date().value).toBe('15.02.2024')
})

it.each([
  ['5.3.26', '2026-03-05T10:30'],
  ['Do., 5. 3. 2026, 9:45 Uhr', '2026-03-05T09:45'],
  ['05.03.2026 2:30 PM', '2026-03-05T14:30'],
  ['Donnerstag, 5. März 2026, 14:30 Uhr', '2026-03-05T14:30'],
  ['Thursday, March 5, 2026 2:30 PM', '2026-03-05T14:30'],
  ['Raum 7 am 5.3.2026', '2026-03-05T10:30'],
])('accepts the pasted date "%s"', async (text, moment) => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.paste(text)
  expect([date().value, form.getValues('due')]).toEqual(['05.03.2026', at(moment)])
})

it('shows values set by the form, and treats the first moment of 1970 as empty', () => {
  show('2024-02-15')
  expect([date().value, time()?.value]).toEqual(['15.02.2024', '00:00'])
  act(() => form.setValue('due', '1970-01-01T00:00:00Z'))
  expect([date().value, time()]).toEqual(['', null])
  act(() => form.reset({ due: at('2024-12-24T18:00') }))
  expect([date().value, time()?.value]).toEqual(['24.12.2024', '18:00'])
})

it('keeps typed digits when the form fills in the field meanwhile', async () => {
  const user = show(at('2026-12-28T07:22'))
  await user.tab()
  await user.tab()
  await user.keyboard('1')
  act(() => form.setValue('due', at('2026-12-28T14:15')))
  await user.keyboard('3:00{Tab}')
  expect(form.getValues('due')).toBe(at('2026-12-28T13:00'))
})

it('Tab after the first date of an empty field leads to its time', async () => {
  const user = show('')
  await user.tab()
  await user.keyboard('5.3.{Tab}9:30{Tab}')
  expect([date().value.slice(0, 6), time()?.value]).toEqual(['05.03.', '09:30'])
})

it('completes a single digit when the user clicks another section', async () => {
  const user = show(at('2024-02-15'))
  await user.tab()
  await user.keyboard('1')
  await user.pointer({ target: date(), offset: 4, keys: '[MouseLeft]' })
  await user.keyboard('7')
  expect(date().value).toBe('01.07.2024')
})

it.each([
  ['date', 4, '3', '2026-03-24T10:15'],
  ['date', 4, '1503', '2027-03-15T10:15'],
  ['date', 4, '5.3.', '2027-03-05T10:15'],
  ['date', 4, '4. März', '2027-03-04T10:15'],
  ['date', 4, 'Feb', '2026-02-24T10:15'],
  ['date', 4, '{Backspace}Jan', '2026-01-24T10:15'],
  ['date', 8, '{Backspace}{Backspace}{Backspace}{Backspace}2027', '2027-12-24T10:15'],
  ['date', 4, '12. Apr 2027', '2027-04-12T10:15'],
  ['date', 4, '4. März 9:30', '2027-03-04T09:30'],
  ['date', 8, '28', '2028-12-24T10:15'],
  ['date', 8, '2028', '2028-12-24T10:15'],
  ['date', 8, '2012', '2012-12-24T10:15'],
  ['date', 8, '20122027', '2027-12-20T10:15'],
  ['date', 8, '200128', '2028-01-20T10:15'],
  ['date', 4, '2012', '2026-12-20T10:15'],
  ['date', 4, '15031999', '1999-03-15T10:15'],
  ['date', 4, '03.2028', '2028-03-24T10:15'],
  ['date', 8, '150328', '2028-03-15T10:15'],
  ['time', 4, '45', '2026-12-24T10:45'],
  ['time', 4, '0945', '2026-12-24T09:45'],
  ['time', 4, '9:45', '2026-12-24T09:45'],
  ['time', 4, '730', '2026-12-24T07:30'],
  ['time', 4, '{Backspace}{Backspace}45', '2026-12-24T10:45'],
  ['time', 4, 'halb 9', '2026-12-24T08:30'],
  ['time', 4, '8h30', '2026-12-24T08:30'],
  ['time', 4, '16 Uhr', '2026-12-24T16:00'],
  ['time', 1, '9', '2026-12-24T09:15'],
])(
  'a click into the %s at %i selects a part, and "%s" replaces it or the whole text',
  async (name, offset, keys, moment) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20') })
    const user = show(at('2026-12-24T10:15'))
    await user.pointer({ target: name === 'date' ? date() : time()!, offset, keys: '[MouseLeft]' })
    await user.keyboard(keys)
    await user.tab()
    expect(form.getValues('due')).toBe(at(moment))
  },
)

describe.each([
  ['day', 1],
  ['month', 4],
  ['year', 8],
  ['empty part', 10],
])('after a click on the %s of a date', (part, offset) => {
  beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20') }))
  const typeOver = async (keys: string, withTime: boolean) => {
    const user = show(at('2026-12-24T10:15'), { withTime })
    const coords = { clientX: part === 'empty part' ? 999 : -1 }
    await user.pointer({ target: date(), offset, coords, keys: '[MouseLeft]' })
    await user.keyboard(keys)
    const early = form.getValues('due')
    act(() => (document.activeElement as HTMLElement).blur())
    return { early, value: form.getValues('due') }
  }

  it.each(['KW 3', 'KW 12', 'Ende KW 2', 'Mitte Feb', 'Ende Januar', 'mid Feb', 'next week', '+3', '2 Wochen'])(
    '"%s" stays as typed and is marked',
    async (keys) => {
      for (const withTime of [false, true]) {
        expect((await typeOver(keys, withTime)).value).toBe(at('2026-12-24T10:15'))
        expect([date().value, date().ariaInvalid === 'true']).toEqual([keys, true])
        cleanup()
      }
    },
  )

  it.each([
    ['7 Jan 2pm', '2027-01-07T14:00'],
    ['8/1 14:30', '2027-01-08T14:30'],
    ['9 Jan, 9am', '2027-01-09T09:00'],
    ['10. Jan um 9 Uhr', '2027-01-10T09:00'],
  ])('"%s" is only taken where a time can be stored', async (keys, moment) => {
    expect((await typeOver(keys, true)).value).toBe(at(moment))
    cleanup()
    expect((await typeOver(keys, false)).value).toBe(at('2026-12-24T10:15'))
    expect([date().value, date().ariaInvalid === 'true']).toEqual([keys, true])
  })

  it.each(['14 Jan', '14. Januar', 'Thu 14 Jan'])('"%s" changes the value once, when the user leaves', async (keys) => {
    expect(await typeOver(keys, true)).toEqual({ early: at('2026-12-24T10:15'), value: at('2027-01-14T10:15') })
  })
})

it.each([1, 4])('keeps and marks words that are no time after a click at %i', async (offset) => {
  for (const keys of ['KW 3', 'mittags', 'after 9', '2 Tage', '+2', '9:300']) {
    const user = show(at('2026-12-24T10:15'))
    await user.pointer({ target: time()!, offset, keys: '[MouseLeft]' })
    await user.keyboard(`${keys}{Tab}`)
    expect([time()?.value, time()?.ariaInvalid === 'true']).toEqual([keys, true])
    expect(form.getValues('due')).toBe(at('2026-12-24T10:15'))
    cleanup()
  }
})

it('takes a typed month before a click into the time', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20') })
  const user = show(at('2026-12-24T10:15'))
  await user.click(date())
  await user.keyboard('14 Jan')
  await user.click(time()!)
  await user.keyboard('13:00{Tab}')
  expect(form.getValues('due')).toBe(at('2027-01-14T13:00'))
})

it.each([
  ['KW 3', 'KW 3'],
  ['5 J', '5 J'],
  ['31.2.', '31.02.2026'],
  ['24.12.2026', undefined],
])('reports "%s" as unsaved text before the user leaves', async (keys, text) => {
  const entries = createOpenEntries()
  render(
    <OpenEntriesContext value={entries}>
      <DateTimeInput name="due" withTime={false} defaultValue={at('2026-12-24')} />
    </OpenEntriesContext>,
  )
  await userEvent.tab()
  expect(entries.all()).toEqual([])
  await userEvent.keyboard(keys)
  expect(entries.all()).toMatchObject(text ? [{ name: 'due', text }] : [])
})

it('replaces the whole date after select all', async () => {
  const user = show(at('2024-02-15'))
  await user.tab()
  await user.keyboard('{End}')
  await user.keyboard('{Control>}a{/Control}')
  await user.keyboard('17032027')
  expect(form.getValues('due')).toBe(at('2027-03-17'))
  await user.keyboard('{Control>}a{/Control}')
  await user.keyboard('{Backspace}')
  expect(date().value).toBe('__.__.____')
})

it.each<[typed: string, clicked: string, text: string, month?: string]>([
  ['5.1.', 'Nächster Monat', '05.01.2027', 'Februar 2027'],
  ['5.1.', '17', '17.01.2027'],
  ['31.2.', 'Nächster Monat', '31.02.2026', 'Januar 2027'],
  ['next week', 'Nächster Monat', 'next week', 'Januar 2027'],
  ['31.2.', '24', '24.12.2026'],
])('after "%s", a click on "%s" in the calendar leads to %s', async (typed, clicked, text, month) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-20') })
  const user = show(at('2026-12-24'))
  await user.click(date())
  await screen.findByRole('gridcell', { name: '24' })
  await user.keyboard(typed)
  expect(screen.queryByRole('gridcell'), 'typing closes the calendar').toBeNull()
  await user.click(date())
  await user.click(await screen.findByRole(month ? 'button' : 'gridcell', { name: clicked }))
  expect(date().value).toBe(text)
  if (month) expect(screen.getByText(month)).toBeTruthy()
  const isDate = DateTime.fromFormat(text, 'dd.MM.yyyy').isValid
  expect(date().ariaInvalid === 'true').toBe(!isDate)
  expect(form.getValues('due')).toBe(isDate ? at(text.split('.').toReversed().join('-')) : at('2026-12-24'))
})

it('keeps showing another month when the calendar renders again', async () => {
  const calendar = () => <InlineCalendar value={DateTime.fromISO('2024-03-15')} />
  const { rerender } = render(calendar())
  await userEvent.click(screen.getByRole('button', { name: 'Letzter Monat' }))
  rerender(calendar())
  expect(screen.getByText('Februar 2024')).toBeTruthy()
})

it('opens the calendar with Enter, and Escape returns to the field', async () => {
  const user = show(at('2024-02-15T10:30'))
  await user.tab()
  await user.keyboard('{Enter}')
  const day = await screen.findByRole('gridcell', { name: '15' })
  expect(document.activeElement).toBe(day)
  await user.keyboard('{ArrowRight}{Enter}')
  expect(form.getValues('due')).toBe(at('2024-02-16T10:30'))
  expect(document.activeElement).toBe(date())
  await user.keyboard('{Enter}')
  await screen.findByRole('gridcell', { name: '16' })
  await user.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(date())
})
