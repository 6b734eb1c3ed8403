import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { SettingsProvider } from '../../core/settings/SettingsProvider.tsx'
import { EntityJsonSchemasProvider } from '../../data/jsonSchemas.tsx'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { QuickCreateAppointmentDialog } from './QuickCreateAppointmentDialog.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

function renderDialog({ onClose = vi.fn(), onOpenMask = vi.fn(), people = ['Peter Neumann'] } = {}) {
  const { wrapper: Session } = session
  const template = {
    startDate: '2027-01-05T09:00:00.000+01:00',
    endDate: '2027-01-05T10:00:00.000+01:00',
    appointmentAttendeeList: people.map((displayName, index) => ({
      userId: 6 + index,
      user: { id: 6 + index, displayName, lastName: displayName.split(' ')[1] },
    })),
  }
  render(
    <Session>
      <SettingsProvider>
        <EntityJsonSchemasProvider>
          <DialogsProvider>
            <QuickCreateAppointmentDialog open template={template} onClose={onClose} onOpenMask={onOpenMask} />
          </DialogsProvider>
        </EntityJsonSchemasProvider>
      </SettingsProvider>
    </Session>,
  )
  return userEvent.setup({ delay: null })
}

test('the name of a resource that is not found stays in its field, and closing the form asks first', async () => {
  const onClose = vi.fn()
  const user = renderDialog({ onClose })
  const button = await screen.findByRole('button', { name: 'Ressource hinzufügen' })
  act(() => button.focus())
  await user.keyboard('Beamer 7{Tab}')
  expect(await screen.findByText('Beamer 7')).toBeTruthy()
  expect(await screen.findByText('Nichts gefunden')).toBeTruthy()
  await user.keyboard('{Escape}')
  expect(await screen.findByRole('dialog', { name: 'Nicht gespeicherte Änderungen' })).toBeTruthy()
  expect(onClose).not.toHaveBeenCalled()
})

test('words typed while the appointment is being saved follow with the next save', async () => {
  const { sandbox } = session
  const onClose = vi.fn()
  const user = renderDialog({ onClose })
  const title = await screen.findByRole('textbox', { name: /Betreff/ })
  act(() => title.focus())
  sandbox.controls.fault({ on: 'upsertTermin', delay: 1000 })
  await user.keyboard('Besuch{Control>}{Enter}{/Control}')
  await screen.findByRole('button', { name: 'Wird gespeichert …' })
  await user.keyboard(' mit Frau Weber')
  await screen.findByRole('button', { name: 'Speichern' })
  expect(onClose).not.toHaveBeenCalled()

  await user.keyboard('{Control>}{Enter}{/Control}')
  await waitFor(() => expect(onClose).toHaveBeenCalled())
  const [...appointments] = sandbox.store(1).all('appointment')
  expect(appointments.at(-1)).toMatchObject({ titel: 'Besuch mit Frau Weber', teilnehmer: [{ benutzerCode: 6 }] })
})

test('the full form learns whether it receives typed values', async () => {
  const onOpenMask = vi.fn()
  const user = renderDialog({ onOpenMask })
  const details = await screen.findByRole('button', { name: 'Details bearbeiten' })
  await user.click(details)
  await waitFor(() => expect(onOpenMask).toHaveBeenLastCalledWith(expect.anything(), false))
  await user.type(screen.getByRole('textbox', { name: /Betreff/ }), 'Besuch')
  await user.click(details)
  await waitFor(() => expect(onOpenMask).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Besuch' }), true))
})

test('the other attendees keep their places when one is removed', async () => {
  const user = renderDialog({ people: ['Peter Neumann', 'Lena Stein', 'Lena Berger'] })
  const removers = () => screen.getAllByRole('button', { name: /^Entfernen/ }).map(({ ariaLabel }) => ariaLabel)
  await user.click(await screen.findByRole('button', { name: 'Entfernen: Stein' }))
  expect(removers()).toEqual(['Entfernen: Neumann', 'Entfernen: Berger'])
})
