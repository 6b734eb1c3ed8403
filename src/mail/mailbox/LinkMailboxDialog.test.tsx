import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { LinkMailboxDialog } from './LinkMailboxDialog.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('the data of a mailbox is only lost if the user agrees', async () => {
  const { wrapper: Session } = session
  const onClose = vi.fn()
  const user = userEvent.setup()
  render(
    <Session>
      <LinkMailboxDialog open onClose={onClose} />
    </Session>,
  )
  const address = await screen.findByRole('textbox', { name: /E-Mail/ })
  await user.type(address, 'info@firma.de')
  await user.keyboard('{Escape}')
  await user.click(await screen.findByRole('button', { name: 'Fortfahren' }))
  expect(onClose).not.toHaveBeenCalled()
  expect(address).toHaveProperty('value', 'info@firma.de')

  await user.click(document.querySelector('.MuiDialog-container')!)
  await user.click(await screen.findByRole('button', { name: 'Verwerfen' }))
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())

  await user.clear(address)
  await user.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledTimes(2)
})
