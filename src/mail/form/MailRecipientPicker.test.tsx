import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { SettingsProvider } from '../../core/settings/SettingsProvider.tsx'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { MailRecipientPicker } from './MailRecipientPicker.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test.each([
  ['georg richter', 'kollegin@musterwerk.example'],
  ['theresa', 'ein-mandant@musterwerk.example'],
  ['georg.koch@kontakt-14.example', 'georg.koch@kontakt-14.example'],
])('"%s" means %s, although contacts of customers have the same name', async (typed, mailAddress) => {
  const { wrapper: Session } = session
  const onChange = vi.fn()
  render(
    <Session>
      <SettingsProvider>
        <MailRecipientPicker autoFocus onChange={onChange} />
      </SettingsProvider>
    </Session>,
  )
  await screen.findByRole('combobox')
  await userEvent.keyboard(`${typed}{Enter}`)
  await waitFor(() => expect(onChange).toHaveBeenCalledWith(expect.objectContaining({ mailAddress })))
})
