import { act, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { readTime } from '../../i18n/dates.ts'
import { TimeWheels } from './TimeWheels.tsx'

it('keeps the chosen hour if the minute is tapped at once', async () => {
  const Field = () => {
    const [time, setTime] = useState('23:00')
    return (
      <>
        <output>{time}</output>
        <TimeWheels value={readTime(time)} onChange={(next) => setTime(next.toFormat('HH:mm'))} />
      </>
    )
  }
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
