import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import type { AnyRecord } from '../data/request.ts'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { createOpenEntries, OpenEntriesContext } from '../ui/fields/openEntry.ts'
import { LedgerAccountPickerCell } from './pickerCells.tsx'

let session: TestSession
beforeAll(async () => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  session = await startTestSession()
})
afterAll(() => session.stop())

const openEntries = createOpenEntries()

function Row() {
  const [account, setAccount] = useState<AnyRecord | null>({ id: 4, number: 3400, name: 'Wareneingang' })
  return (
    <OpenEntriesContext value={openEntries}>
      <LedgerAccountPickerCell value={account} onChange={setAccount} label={(account) => account?.number} />
      <input aria-label="Notiz" />
    </OpenEntriesContext>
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
  const state = () => [cell.textContent, openEntries.stateOf()]
  session.sandbox.faults.add({ on: 'getSachkonten', delay: 200, times: 30 })

  cell.focus()
  await user.keyboard('4999{Enter}{Tab}Rest')
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Rest')
  expect(state()).toEqual(['4999', 'coming'])
  await waitFor(() => expect(state()).toEqual(['4999: Nichts gefunden', 'open']))
  cell.focus()
  await user.keyboard('{Delete}')
  expect(state()).toEqual(['3400', undefined])

  await user.keyboard('4910{Enter}')
  expect(state()).toEqual(['4910', 'coming'])
  await waitFor(() => expect(state()).toEqual(['4910', undefined]))
})
