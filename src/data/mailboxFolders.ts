import type { RecordOf } from '../model/fields.ts'

export const mailboxFields = {
  id: null,
  mailboxPrimaryAddress: null,
  loadErrorType: null,
  loadErrorMessage: null,
  folder: [{ id: null, name: null, folderType: null, unreadItemsCount: null, parentId: null }],
} as const

type LoadedMailbox = RecordOf<'mailbox', typeof mailboxFields>
export type MailboxFolder = LoadedMailbox['folder'][number] & { isVisible: boolean }
/** A linked mailbox. `folder` is null when the server could not list its folders. */
export type Mailbox = Omit<LoadedMailbox, 'folder'> & { folder: MailboxFolder[] | null }

/** By mailbox and folder. Without an entry, only the inbox and the sent items are visible. */
export type FolderVisibility = Record<string, Record<string, boolean>>

const shownAtFirst = ['INBOX', 'SENT_ITEMS']
/** These folders contain no mails that could be filed under their sender. */
const neverShown = ['DRAFTS', 'OUTBOX']

export const applyMailboxFolderVisibility = (
  mailboxes: readonly (Omit<LoadedMailbox, 'folder'> & { folder: LoadedMailbox['folder'] | null })[],
  stored: FolderVisibility,
): Mailbox[] =>
  mailboxes.map((mailbox) => ({
    ...mailbox,
    folder:
      mailbox.folder
        ?.filter(({ folderType }) => !neverShown.includes(folderType))
        .map((folder) => ({
          ...folder,
          isVisible: stored[mailbox.id]?.[folder.id] ?? shownAtFirst.includes(folder.folderType),
        })) ?? null,
  }))
