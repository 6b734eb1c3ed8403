/*
 * Mounts one PositionNumber over two amounts and switches between them, as the form does when
 * another position is selected. Wrong text must be kept in the amounts, not in the input.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test } from 'vitest'
import type { Unreadable } from '../grid/unreadable.ts'
import { PositionNumber } from './PositionNumber.tsx'

test('a text that is not a number stays with its position, even if the next one has the same amount', async () => {
  function Positions() {
    // Both amounts start at 4, so after the switch the number alone could not tell the input that
    // its position has changed.
    const [amounts, setAmounts] = useState<(number | Unreadable)[]>([4, 4])
    const [place, setPlace] = useState(0)
    return (
      <>
        <PositionNumber
          label="Anzahl"
          value={amounts[place]}
          onEdit={(amount) => setAmounts((amounts) => amounts.with(place, amount))}
        />
        {amounts.map((_, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the positions do not move
          <button key={place} type="button" onClick={() => setPlace(place)}>
            {place + 1}
          </button>
        ))}
      </>
    )
  }
  render(<Positions />)
  const field = screen.getByRole<HTMLInputElement>('textbox')
  const state = () => [field.value, field.getAttribute('aria-invalid')]
  const select = (name: string) => userEvent.click(screen.getByRole('button', { name }))

  await userEvent.click(field)
  await userEvent.keyboard('5x')
  // Place 1 now holds the unreadable 5x; place 2 must show its own 4 without the error mark.
  await select('2')
  expect(state()).toEqual(['4', null])
  await userEvent.click(field)
  await userEvent.keyboard('7')
  await select('1')
  expect(state()).toEqual(['5x', 'true'])
  await userEvent.click(field)
  // The new 5 replaces the whole text 5x and clears the error, which must last through another
  // switch.
  await userEvent.keyboard('5')
  await select('2')
  await select('1')
  expect(state()).toEqual(['5', null])
})
