import type { RecordOf } from '../../model/fields.ts'

export const mailboxFields = {
  id: null,
  mailboxPrimaryAddress: null,
  loadErrorType: null,
  loadErrorMessage: null,
  folder: [{ id: null, name: null, folderType: null, unreadItemsCount: null, parentId: null }],
} as const

type LoadedMailbox = RecordOf<'mailbox', typeof mailboxFields>
export type MailboxFolder = LoadedMailbox['folder'][number] & { isVisible: boolean }
/** A linked mailbox; without folders where the server could not list them. */
export type Mailbox = Omit<LoadedMailbox, 'folder'> & { folder: MailboxFolder[] | null }

/** The folder whose mails are shown, by the ids. */
export interface SelectedMailboxFolder {
  mailbox: string
  folder: string
}

/** By mailbox and folder. A folder of which nothing is said is shown if mail comes or goes there. */
export type FolderVisibility = Record<string, Record<string, boolean>>

const shownAtFirst = ['INBOX', 'SENT_ITEMS']
/** Nothing in them has a sender to whom it could be filed. */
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

/** The same with one unread mail less in a folder. */
export const withOneRead = (mailboxes: Mailbox[], read: SelectedMailboxFolder): Mailbox[] =>
  mailboxes.map((mailbox) =>
    mailbox.id === read.mailbox && mailbox.folder
      ? {
          ...mailbox,
          folder: mailbox.folder.map((folder) =>
            folder.id === read.folder ? { ...folder, unreadItemsCount: folder.unreadItemsCount - 1 } : folder,
          ),
        }
      : mailbox,
  )

export interface FolderTreeNode {
  folder: MailboxFolder
  children: FolderTreeNode[]
}

/** From the top level down: a folder whose parent is not among them does not show. */
export function buildFolderTree(folders: readonly MailboxFolder[]): FolderTreeNode[] {
  const below = (parent: string): FolderTreeNode[] =>
    folders.filter(({ parentId }) => parentId === parent).map((folder) => ({ folder, children: below(folder.id) }))
  return below('')
}

export const findVisibleFolder = (mailboxes: readonly Mailbox[], selected: SelectedMailboxFolder | null) =>
  mailboxes
    .find(({ id }) => id === selected?.mailbox)
    ?.folder?.find(({ id, isVisible }) => isVisible && id === selected?.folder) ?? null

/** Where to begin: the first inbox of all mailboxes, else whatever folder there is. */
export function firstFolder(mailboxes: readonly Mailbox[]): SelectedMailboxFolder | null {
  const all = mailboxes.flatMap(({ id: mailbox, folder }) => (folder ?? []).map((folder) => ({ mailbox, folder })))
  const first = all.find(({ folder }) => folder.folderType === 'INBOX') ?? all[0]
  return first ? { mailbox: first.mailbox, folder: first.folder.id } : null
}

/** Shows or hides a folder. What lies below it goes back to how it was at first. */
export function toggleFolder(
  { id, folder: folders }: Mailbox,
  toggled: MailboxFolder,
  stored: FolderVisibility,
): FolderVisibility {
  const below = new Set([toggled.id])
  const isBelow = (folder: MailboxFolder) => !below.has(folder.id) && below.has(folder.parentId)
  for (let next = folders?.find(isBelow); next; next = folders?.find(isBelow)) below.add(next.id)
  const others = Object.entries(stored[id] ?? {}).filter(([folder]) => !below.has(folder))
  return { ...stored, [id]: { ...Object.fromEntries(others), [toggled.id]: !toggled.isVisible } }
}
