/*
 * Shows a letter either as a web page or as a stored file. The form loads the letter by the shape
 * below, and LetterFile reads it back and lets webPageOf decide.
 */
import { useWatch } from 'react-hook-form'
import { fileInfos, fileNameOf, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { WebPage, webPageOf } from '../masks/files/WebPage.tsx'
import { useMayEdit } from '../masks/mask.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import type { DataShape } from '../model/fields.ts'
import { letterRecord } from '../records/document.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const fields = { id: null, note: null, filePath: null, fileInfos } as const satisfies DataShape<'letter'>

export const LetterPreview = (props: PreviewProps) => (
  <PreviewForm {...props} showsOne record={letterRecord} fields={fields} title="note" substitute={fileNameOf}>
    <LetterFile />
  </PreviewForm>
)

function LetterFile() {
  const mayEdit = useMayEdit()
  const letter = useWatch() as StoredFile & { filePath?: string | null }
  const page = webPageOf(letter)
  // A web page takes precedence over the file view. In both cases the right to edit decides
  // whether the letter can be opened elsewhere.
  if (page) return <WebPage address={page} canOpenElsewhere={mayEdit} />
  return <StoredFiles files={[letter]} canOpenElsewhere={mayEdit} />
}
