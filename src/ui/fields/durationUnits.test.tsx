import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { durationSections } from './durationSections.ts'
import { SectionInput } from './SectionInput.tsx'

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
])('keeps the duration "%s" after the user has left', async (keys, stored) => {
  function Form() {
    const [value, setValue] = useState('00:00')
    return <SectionInput value={value} format={durationSections} onChange={({ target }) => setValue(target.value)} />
  }
  render(<Form />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  await userEvent.keyboard(keys)
  fireEvent.blur(input)
  expect(input.value).toBe(stored)
})
