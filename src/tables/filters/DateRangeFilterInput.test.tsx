/*
 * Types day and month into the two date fields under a fixed current date and checks which years
 * are added. The start is entered first, because the end field takes its format from it.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { DateRangeFilterInput } from './DateRangeFilterInput.tsx'
import type { DateRange } from './dateRange.ts'

afterEach(() => void vi.useRealTimers())

/**
 * Keeps the range as a parent would, so that the start typed first is passed back before the end
 * is typed.
 */
function Range() {
  const [range, setRange] = useState<DateRange>({})
  return <DateRangeFilterInput {...range} onChange={(startDate, endDate) => setRange({ startDate, endDate })} />
}

it.each([
  // The end of a range is after its start.
  ['2026-12-24', '1.12.', '31.1.', '01.12.2026', '31.01.2027'],
  ['2026-12-24', '1.12.', '1.12.', '01.12.2026', '01.12.2026'],
  ['2026-12-24', '1.1.24', '31.12.', '01.01.2024', '31.12.2024'],
  ['2026-12-24', '', '31.1.', '', '31.01.2026'],
  // Users filter by past dates more often than by future ones.
  ['2026-12-24', '1.1.', '31.12.', '01.01.2026', '31.12.2026'],
  ['2027-01-04', '1.12.', '31.1.', '01.12.2026', '31.01.2027'],
  ['2027-01-04', '1.7.', '31.12.', '01.07.2026', '31.12.2026'],
  ['2027-01-04', '', '31.12.', '', '31.12.2026'],
  ['2027-01-04', '', '31.3.', '', '31.03.2027'],
  ['2027-07-04', '', '31.12.', '', '31.12.2027'],
])('on %s, completes the years of "%s" to "%s"', async (now, from, to, ...shown) => {
  // Replaces only `Date`. The timers stay real, so the simulated typing can go on.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) })
  const user = userEvent.setup()
  render(<Range />)
  const fields = screen.getAllByRole<HTMLInputElement>('textbox')
  for (const [index, text] of [from, to].entries()) {
    act(() => fields[index]?.focus())
    // An empty text types nothing, but the field is still focused and left.
    if (text) await user.keyboard(text)
    await user.tab()
  }
  expect(fields.map(({ value }) => value)).toEqual(shown)
})
