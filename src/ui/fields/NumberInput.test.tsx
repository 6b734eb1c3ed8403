import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { storeText } from './fieldEntry.ts'
import { NumberInput } from './NumberInput.tsx'

it.each([
  // typed text, text after leaving the field, value in the form
  ['1234,5', '1.234,50', 1234.5],
  ['1250.5', '1.250,50', 1250.5],
  ['-12', '-12,00', -12],
  ['-', '', null],
  ['7,999', '7,999', 7.999],
  ['7,12345', '7,1235', 7.1235],
  ['12,50 EUR', '12,50', 12.5],
  ['45 Tsd', '45 Tsd', 9],
  ['12{Backspace}{Backspace}', '', null],
  ['1000{ArrowLeft}{ArrowLeft}5', '10.500,00', 10500],
])('"%s" is shown as "%s" and stored as %s', async (keys, left, meant) => {
  let held: number | null = 1
  function Form() {
    const [value, setValue] = useState<number | null>(9)
    held = value
    return <NumberInput label="Preis" value={value} onChange={setValue} minimumFractionDigits={2} />
  }
  render(<Form />)
  const user = userEvent.setup()
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await user.click(input)
  await user.keyboard(keys)
  expect(held).toBe(meant)
  await user.tab()
  expect([input.value, held]).toEqual([left, meant])
})

it('can be corrected at once after Enter has stored its text', async () => {
  function Form() {
    const [value, setValue] = useState<number | null>(null)
    return <NumberInput label="Preis" value={value} onChange={setValue} minimumFractionDigits={2} />
  }
  render(<Form />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  await userEvent.keyboard('12')
  act(() => void storeText(input))
  await userEvent.keyboard('750')
  expect(input.value).toBe('750')
  await userEvent.tab()
  expect(input.value).toBe('750,00')
})

it('keeps a selected or half-typed number while the user looks into another window', async () => {
  render(<NumberInput label="Preis" value={1250} onChange={vi.fn()} />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  for (const keys of ['12,', '5']) {
    vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
    fireEvent.blur(input)
    fireEvent.focus(input)
    await userEvent.click(input)
    await userEvent.keyboard(keys)
  }
  expect(input.value).toBe('12,5')
})

it('selects a 0 at every click until the user types, so that no digit is added to it', async () => {
  const onChange = vi.fn()
  render(<NumberInput label="Preis" value={0} onChange={onChange} />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.tab()
  await userEvent.click(input)
  await userEvent.click(input)
  await userEvent.keyboard('80.000')
  expect(onChange).toHaveBeenLastCalledWith(80_000)
  await userEvent.click(input)
  await userEvent.keyboard('0')
  expect(input.value).toBe('80.0000')
})

it('shows all stored digits on focus, and keeps them while the user types others', async () => {
  const onChange = vi.fn()
  render(<NumberInput label="Preis" value={1000.012345} onChange={onChange} />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  expect(input.value).toBe('1.000,0123')
  await userEvent.click(input)
  expect(input.value).toBe('1000,012345')
  await userEvent.tab()
  expect(onChange).not.toHaveBeenCalled()
})

it('is empty after it was cleared', async () => {
  function Form() {
    const [value, setValue] = useState<number | null>(1234)
    return <NumberInput label="Von" value={value} onChange={setValue} onClear={() => setValue(null)} />
  }
  render(<Form />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(screen.getByRole('button', { name: 'Leeren' }))
  expect(input.value).toBe('')
  await userEvent.keyboard('5')
  expect(input.value).toBe('5')
})

it('keeps and marks a text that is not a number, until the user corrects it', async () => {
  let held: number | null = 2
  function Form() {
    const [value, setValue] = useState<number | null>(2)
    held = value
    return <NumberInput label="Zeitschätzung" value={value} onChange={setValue} isHours />
  }
  render(<Form />)
  const input = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.click(input)
  await userEvent.keyboard('3 Tage')
  await userEvent.tab()
  expect([input.value, input.ariaInvalid, held]).toEqual(['3 Tage', 'true', 2])
  await userEvent.click(input)
  expect(input.value).toBe('3 Tage')
  await userEvent.keyboard('30 min')
  await userEvent.tab()
  expect([input.value, input.ariaInvalid, held]).toEqual(['0,5', null, 0.5])
})
