import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { DateRangeFilterInput } from './DateRangeFilterInput.tsx'
import type { DateRange } from './dateRange.ts'

afterEach(() => void vi.useRealTimers())

function Range() {
  const [range, setRange] = useState<DateRange>({})
  return <DateRangeFilterInput {...range} onChange={(startDate, endDate) => setRange({ startDate, endDate })} />
}

it.each([
  ['1.12.', '31.1.', '01.12.2026', '31.01.2027'],
  ['1.12.', '1.12.', '01.12.2026', '01.12.2026'],
  ['1.1.24', '31.12.', '01.01.2024', '31.12.2024'],
  ['', '31.1.', '', '31.01.2026'],
])('an end without a year is after the start: "%s" to "%s"', async (from, to, ...shown) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-24') })
  const user = userEvent.setup()
  render(<Range />)
  const fields = screen.getAllByRole<HTMLInputElement>('textbox')
  for (const [index, text] of [from, to].entries()) {
    act(() => fields[index]?.focus())
    if (text) await user.keyboard(text)
    await user.tab()
  }
  expect(fields.map(({ value }) => value)).toEqual(shown)
})
