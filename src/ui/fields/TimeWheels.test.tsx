import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { readTime } from '../../i18n/dates.ts'
import { TimeWheels } from './TimeWheels.tsx'

function Field({ format = 'HH:mm' }) {
  const [time, setTime] = useState('23:00')
  return (
    <>
      <output>{time}</output>
      <TimeWheels value={readTime(time)} onChange={(next) => setTime(next.toFormat(format))} />
    </>
  )
}

it('keeps the chosen hour if the minute is tapped at once', async () => {
  render(<Field />)
  const [hour, minute] = [/^10 Stunden/, /^30 Minuten/].map((name) => screen.getByRole('option', { name }))
  // Outside of `act`, as in a browser: React only finishes urgent work before the next tap.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  hour!.click()
  await Promise.resolve()
  minute!.click()
  await Promise.resolve()
  vi.unstubAllGlobals()
  await act(async () => {})
  expect(screen.getByRole('status').textContent).toBe('10:30')
})

it('does not move the numbers under the finger, not even if an hour also sets the minutes', async () => {
  render(<Field format="HH:45" />)
  const columns = screen.getAllByRole('listbox')
  for (const column of columns) column.scrollTop = 200
  await userEvent.click(screen.getByRole('option', { name: /^10 Stunden/ }))
  expect(screen.getByRole('status').textContent).toBe('10:45')
  expect(columns.map(({ scrollTop }) => scrollTop)).toEqual([200, 200])
})
