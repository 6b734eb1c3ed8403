import type { FolderVisibility, Mailbox, MailboxFolder } from '../../data/mailboxFolders.ts'

/** The ids of the open folder and its mailbox. */
export interface SelectedMailboxFolder {
  mailbox: string
  folder: string
}

/** Reduces the number of unread mails in a folder by one. */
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

/** Builds the tree of folders. A folder whose parent is missing is left out. */
export function buildFolderTree(folders: readonly MailboxFolder[]): FolderTreeNode[] {
  const below = (parent: string): FolderTreeNode[] =>
    folders.filter(({ parentId }) => parentId === parent).map((folder) => ({ folder, children: below(folder.id) }))
  return below('')
}

export const findVisibleFolder = (mailboxes: readonly Mailbox[], selected: SelectedMailboxFolder | null) =>
  mailboxes
    .find(({ id }) => id === selected?.mailbox)
    ?.folder?.find(({ id, isVisible }) => isVisible && id === selected?.folder) ?? null

/** The folder to open first: the first inbox of all mailboxes, or any other folder. */
export function firstFolder(mailboxes: readonly Mailbox[]): SelectedMailboxFolder | null {
  const all = mailboxes.flatMap(({ id: mailbox, folder }) => (folder ?? []).map((folder) => ({ mailbox, folder })))
  const first = all.find(({ folder }) => folder.folderType === 'INBOX') ?? all[0]
  return first ? { mailbox: first.mailbox, folder: first.folder.id } : null
}

/** Shows or hides a folder. Resets the folders below it to their defaults. */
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
