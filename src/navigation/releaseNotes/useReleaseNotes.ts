import { useCallback, useEffect, useState } from 'react'
import { APP_VERSION } from '../../core/version.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { ReleaseNotesDialog } from './ReleaseNotesDialog.tsx'

/** What is new, a document for each version that has something to tell. */
const documents = import.meta.glob<string>('./v*.html', { query: '?raw', import: 'default' })
const LAST_SHOWN = 'displayedReleaseNotesVersion'

/** The notes of the running version; without any, `releaseNotesFile` stays undefined and nothing opens. */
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
    // Stored at once: whoever reloads the page has seen them, too.
    localStorage.setItem(LAST_SHOWN, APP_VERSION)
    const { id } = open(ReleaseNotesDialog, {
      html: releaseNotesFile,
      version: APP_VERSION,
      onClose: () => close(id),
    })
  }, [releaseNotesFile, open, close])
  return { releaseNotesFile, version: APP_VERSION, openReleaseNotesDialog }
}

/** Opens the notes once after an update, unless the page that embeds this one has asked for quiet. */
export function useReleaseNotesAfterUpdate() {
  const { openReleaseNotesDialog } = useReleaseNotes()
  useEffect(() => {
    const isHidden = !!(window as { HIDE_RELEASE_NOTES?: unknown }).HIDE_RELEASE_NOTES
    if (!isHidden && localStorage.getItem(LAST_SHOWN) !== APP_VERSION) openReleaseNotesDialog()
  }, [openReleaseNotesDialog])
}
