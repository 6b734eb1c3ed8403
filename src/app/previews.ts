import { screenImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'

/** What is shown of selected records beside their list. */
export const previews: Screens['previews'] = {
  note: screenImport(() => import('../previews/NotePreview.tsx'), 'NotePreview'),
}
