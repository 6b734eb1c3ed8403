import { act, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { startTestSession } from '../../data/testSession.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type MailboxContent, mailboxContentFields } from './mailboxContent.ts'
import { useMailboxContentManager } from './manager.tsx'

test('a mail counts as filed even if the answer was lost', async () => {
  const session = await startTestSession()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const folder = { mailbox: 'service', folder: 'inbox' }
  const vars = { mailboxId: folder.mailbox, folderId: folder.folder, filterStatus: ['NOT_YET_ASSIGNED'] }
  const request = { entity: 'mailboxContent', data: mailboxContentFields, vars } as const
  const onDone = vi.fn()
  const { result } = await session.open(() =>
    useMailboxContentManager(useDataProvider(request).data as MailboxContent[], folder, () => {}, onDone),
  )
  const fileable = () => result.current.tools.mails.find((mail) => mail && result.current.tools.canAssign([mail]))!
  await waitFor(() => expect(fileable()).toBeTruthy())
  const mail = fileable()
  // A click right after the list has changed is not meant for the mail.
  await new Promise((resolve) => setTimeout(resolve, 600))
  session.sandbox.controls.fault({ on: 'assignMail', lost: true })
  await act(() => result.current.tools.assign([mail]))
  expect(onDone).toHaveBeenCalledWith(mail, 'ALREADY_ASSIGNED')
  expect(result.current.messages).toEqual([])
  await session.stop()
})
