/*
 * Mounts the person field beside an output that is blank while a typed name is unanswered, then
 * checks both states in turn: empty during the delay, filled with the new employee after it.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { SettingsProvider } from '../core/settings/SettingsProvider.tsx'
import { startTestSession } from '../data/testSession.tsx'
import { usePersonField } from './PersonField.tsx'

function Times() {
  const [person, onChange] = useState({ id: 1, displayName: 'Daniela Huber' })
  const { field, isComing } = usePersonField({ person, onChange })
  return (
    <>
      {field}
      <output>{isComing ? '' : `Times of ${person.displayName}`}</output>
    </>
  )
}

it('hides the times of the previous employee until a typed name is answered', async () => {
  const { wrapper: Session, sandbox, stop } = await startTestSession()
  render(
    <Session>
      <SettingsProvider>
        <Times />
      </SettingsProvider>
    </Session>,
  )
  await userEvent.click(await screen.findByRole('button', { name: /^Mitarbeiter/ }))
  // Set only once the field is open, so that this delay cannot hold up the first rendering.
  sandbox.controls.fault({ on: 'getBenutzer', delay: 300, times: 9 })
  await userEvent.keyboard('Richter{Enter}{Tab}')
  // Read at once, without waiting: a query that waits for a text could miss the moment before the
  // answer.
  expect(screen.getByRole('status').textContent).toBe('')
  await screen.findByText('Times of Georg Richter')
  await stop()
})
