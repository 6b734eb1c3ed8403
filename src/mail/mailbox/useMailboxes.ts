import { useCallback, useEffect, useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { applyMailboxFolderVisibility, type Mailbox, mailboxFields } from '../../data/mailboxFolders.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useStable } from '../../lib/equal.ts'
import { findVisibleFolder, firstFolder, type SelectedMailboxFolder, withOneRead } from './folders.ts'

/** The linked mailboxes with their folders. They reload when the page opens. */
export function useMailboxes() {
  const { data, pending, failed, refetch } = useDataProvider({
    live: true,
    entity: 'mailbox',
    data: mailboxFields,
    operationName: 'GetMailboxes',
  })
  useEffect(() => {
    const look = () => void refetch()
    window.addEventListener('focus', look)
    return () => window.removeEventListener('focus', look)
  }, [refetch])
  const visibility = useSetting(SettingsCatalogue.mailboxFolderVisibility()).value
  const [read, setRead] = useState<{ since?: typeof data; folders: readonly SelectedMailboxFolder[] }>({ folders: [] })
  const mailboxes = useMemo(() => {
    const shown = applyMailboxFolderVisibility(data, visibility)
    return read.since === data ? read.folders.reduce(withOneRead, shown) : shown
  }, [data, visibility, read])
  /** Updates the number of unread mails locally, because counting them is slow on the server. */
  const countRead = useCallback(
    (folder: SelectedMailboxFolder) =>
      setRead((old) => ({ since: data, folders: [...(old.since === data ? old.folders : []), folder] })),
    [data],
  )
  return { mailboxes, pending, failed, refetch, countRead }
}

/** The open folder: the one that the user has selected last on any device, or the first inbox. */
export function useChosenFolder(mailboxes: readonly Mailbox[]) {
  const { value: stored, set: choose } = useSetting(SettingsCatalogue.selectedMailboxFolder())
  const first = useStable(firstFolder(mailboxes))
  const chosen = findVisibleFolder(mailboxes, stored) ? stored : first
  const folder = findVisibleFolder(mailboxes, chosen)
  return { chosen: folder && chosen, isSent: folder?.folderType === 'SENT_ITEMS', choose }
}
