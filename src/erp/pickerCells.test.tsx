import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import type { AnyRecord } from '../data/request.ts'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { LedgerAccountPickerCell } from './pickerCells.tsx'

let session: TestSession
beforeAll(async () => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  session = await startTestSession()
})
afterAll(() => session.stop())

function Row() {
  const [account, setAccount] = useState<AnyRecord | null>({ id: 4, number: 3400, name: 'Wareneingang' })
  return (
    <form aria-label="Row">
      <LedgerAccountPickerCell value={account} onChange={setAccount} label={(account) => account?.number} />
      <input aria-label="Notiz" />
    </form>
  )
}

it('takes a typed account whose answer arrives later, and the form waits for it', async () => {
  const { wrapper: Session } = session
  render(
    <Session>
      <Row />
    </Session>,
  )
  const user = userEvent.setup()
  const cell = await screen.findByRole('button', { name: '3400' })
  const form = screen.getByRole<HTMLFormElement>('form')
  const state = () => [cell.textContent, form.checkValidity()]
  session.sandbox.faults.add({ on: 'getSachkonten', delay: 200, times: 30 })

  cell.focus()
  await user.keyboard('4999{Enter}{Tab}Rest')
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Rest')
  expect(state()).toEqual(['4999', false])
  await waitFor(() => expect(state()).toEqual(['4999: Nichts gefunden', false]))
  cell.focus()
  await user.keyboard('{Delete}')
  expect(state()).toEqual(['3400', true])

  await user.keyboard('4910{Enter}')
  expect(state()).toEqual(['4910', false])
  await waitFor(() => expect(state()).toEqual(['4910', true]))
})
