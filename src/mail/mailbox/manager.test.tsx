/*
 * Checks that a mail action whose answer gets lost still ends as done. It loads a list through the
 * manager hook, picks a mail that can be filed, arms a fault for the matching server field and
 * runs the action. The arguments of `onDone` and the newly shown messages must then match the
 * table.
 */
import { act, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { startTestSession } from '../../data/testSession.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type MailboxContent, mailboxContentFields } from './mailboxContent.ts'
import { useMailboxContentManager } from './manager.tsx'

// The status list holds what `onDone` gets after the mail. It is empty for `remove`, which passes
// the mail alone.
test.each([
  ['assign', 'assignMail', ['ALREADY_ASSIGNED'], [/^Zugeordnet: /]],
  ['reset', 'unignoreMail', ['NOT_YET_ASSIGNED'], []],
  ['remove', 'deleteMail', [], []],
  ['ignore', 'ignoreMail', ['ITEM_IGNORED'], [/^Ignoriert: /]],
] as const)(
  'the action "%s" on a mail counts as done even if the answer was lost',
  async (action, on, status, messages) => {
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
    session.sandbox.controls.fault({ on, lost: true })
    // Counted before the action, so that only messages added by it are compared. An error notice
    // left open would fail the rows that expect none.
    const earlier = result.current.messages.length
    await act(async () => {
      await result.current.tools[action]([mail])
    })
    expect(onDone).toHaveBeenCalledWith(mail, ...status)
    expect(result.current.messages.slice(earlier)).toEqual(messages.map((text) => expect.stringMatching(text)))
    await session.stop()
  },
)
