import type { FolderVisibility, Mailbox, MailboxFolder } from '../../data/mailboxFolders.ts'

/** The folder whose mails are shown, by the ids. */
export interface SelectedMailboxFolder {
  mailbox: string
  folder: string
}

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
