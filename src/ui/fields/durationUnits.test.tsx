import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { durationSections } from './durationSections.ts'
import { SectionInput } from './SectionInput.tsx'

/** Types over 08:30 and leaves. Returns the stored and the shown text, and whether the field is marked. */
async function type(keys: string) {
  let stored = ''
  function Form() {
    const [value, setValue] = useState('08:30')
    stored = value
    return <SectionInput value={value} format={durationSections} onChange={({ target }) => setValue(target.value)} />
  }
  render(<Form />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  await userEvent.keyboard(keys)
  fireEvent.blur(input)
  return [stored, input.value, input.ariaInvalid === 'true']
}

it.each([
  ['1.5h', '01:30'],
  ['1.5h{Backspace}', '01:30'],
  ['1.5 hours', '01:30'],
  ['1:30h', '01:30'],
  ['1h 30m', '01:30'],
  ['1 Std. 20 min', '01:20'],
  ['1,5 Std', '01:30'],
  ['90 min', '01:30'],
  ['2 hrs', '02:00'],
  ['1 hour 15 minutes', '01:15'],
  ['1 Stunde und 15 Minuten', '01:15'],
  ['2 Tage{Backspace}{Backspace}{Backspace}{Backspace}h', '02:00'],
])('keeps the duration "%s" after the user has left', async (keys, stored) =>
  expect(await type(keys)).toEqual([stored, stored, false]),
)

it.each(['2 Tage', '3 days', '8-12', '2 1/2', '1,5 min', '100:00', '130 h', 'halbe Stunde', 'h'])(
  'marks "%s", which is no duration, and keeps the stored one',
  async (keys) => expect(await type(keys)).toEqual(['08:30', keys, true]),
)

it('replaces a marked text after arrow keys and a click', async () => {
  await type('2 Tage')
  await userEvent.keyboard('{ArrowUp}{ArrowLeft}')
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  expect(input.value).toBe('2 Tage')
  await userEvent.keyboard('2h')
  expect(input.value).toBe('02:00')
})
