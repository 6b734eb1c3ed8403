import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { SettingsProvider } from '../../core/settings/SettingsProvider.tsx'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { ScreensProvider } from '../../ui/screens/screens.tsx'
import { StackProvider } from '../../ui/stack/StackProvider.tsx'
import { usePartnerQuestion } from './PartnerQuestion.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test.each(['{Tab}', '{Enter}'])('words typed after %s belong to the form, before the company is found', async (key) => {
  // jsdom does not implement it.
  document.execCommand = (_command, _showsUi, data = '') => {
    const field = document.activeElement as HTMLInputElement
    return fireEvent.input(field, { target: { value: field.value + data } })
  }
  const { wrapper: Session, sandbox } = session
  function Form({ isLoaded = false }) {
    const { partner, question } = usePartnerQuestion({ partners: ['customer'] })
    if (!partner) return question
    return isLoaded ? <input autoFocus aria-label={String(partner.name)} /> : 'Angebot wird geladen'
  }
  const page = (form: ReactNode) => (
    <Session>
      <SettingsProvider>
        <ScreensProvider screens={{ masks: {}, lists: {} } as never}>
          <DialogsProvider>
            <StackProvider>{form}</StackProvider>
          </DialogsProvider>
        </ScreensProvider>
      </SettingsProvider>
    </Session>
  )
  const { rerender } = render(page(<Form />))
  const user = userEvent.setup({ delay: null })
  await screen.findByRole('combobox')
  sandbox.controls.fault({ on: 'getKunden', delay: 1000, times: 9 })
  await user.keyboard(`busch${key}Angebot Pumpe`)
  expect(screen.queryByText('Angebot wird geladen')).toBeNull()
  await screen.findByText('Angebot wird geladen', {}, { timeout: 5000 })
  await user.keyboard(' 7')
  rerender(page(<Form isLoaded />))
  await act(() => new Promise((written) => setTimeout(written)))
  expect(screen.getByRole('textbox', { name: /busch/i })).toHaveProperty('value', 'Angebot Pumpe 7')
})
