import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { goOnTyping } from './goOnTyping.ts'

test.each([
  // typed before and after the question has opened, the amount, the presses that reach the question
  ['', '2', 2, 0],
  ['', '12{Enter}', 12, 0],
  ['123', '4{Enter}{Enter}', 1234, 1],
  ['1', '2{Backspace}3,5{Enter}7', 13.5, 0],
  ['3', '{Enter}', 3, 1],
])('"%s" and then "%s" is the amount %s', async (before, after, meant, presses) => {
  const insert = vi.fn()
  let held: number | null = 1
  function Form() {
    const [amount, setAmount] = useState<number | null>(1)
    held = amount
    return (
      <>
        <NumberInput label="Menge" value={amount} onChange={setAmount} />
        <button type="button" onClick={insert}>
          Einfügen
        </button>
      </>
    )
  }
  render(<Form />)
  await userEvent.click(screen.getByRole('textbox'))
  if (before) await userEvent.keyboard(before)
  const end = goOnTyping()
  screen.getByRole('button').focus()
  await userEvent.keyboard(after)
  end()
  expect([held, insert.mock.calls.length]).toEqual([meant, presses])
})
