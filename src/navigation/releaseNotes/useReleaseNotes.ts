import { useCallback, useEffect, useState } from 'react'
import { APP_VERSION } from '../../core/version.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { ReleaseNotesDialog } from './ReleaseNotesDialog.tsx'

/** The release notes, one file per version. Not every version has one. */
const documents = import.meta.glob<string>('./v*.html', { query: '?raw', import: 'default' })
const LAST_SHOWN = 'displayedReleaseNotesVersion'

/**
 * The release notes of the running version. Without a file, `releaseNotesFile` is undefined and the dialog does not
 * open.
 */
export function useReleaseNotes() {
  const [releaseNotesFile, setReleaseNotesFile] = useState<string>()
  const { open, close } = useDialogs()
  useEffect(() => {
    documents[`./v${APP_VERSION}.html`]?.().then(setReleaseNotesFile, (error: unknown) =>
      console.error('Error loading release notes file:', error),
    )
  }, [])
  const openReleaseNotesDialog = useCallback(() => {
    if (!releaseNotesFile) return
    // Stored when the dialog opens, so that a reload does not show it again.
    localStorage.setItem(LAST_SHOWN, APP_VERSION)
    const { id } = open(ReleaseNotesDialog, {
      html: releaseNotesFile,
      version: APP_VERSION,
      onClose: () => close(id),
    })
  }, [releaseNotesFile, open, close])
  return { releaseNotesFile, version: APP_VERSION, openReleaseNotesDialog }
}

/** Shows the release notes once after an update, unless the embedding page has turned them off. */
export function useReleaseNotesAfterUpdate() {
  const { openReleaseNotesDialog } = useReleaseNotes()
  useEffect(() => {
    const isHidden = !!(window as { HIDE_RELEASE_NOTES?: unknown }).HIDE_RELEASE_NOTES
    if (!isHidden && localStorage.getItem(LAST_SHOWN) !== APP_VERSION) openReleaseNotesDialog()
  }, [openReleaseNotesDialog])
}
