import { useWatch } from 'react-hook-form'
import css from '../masks/files/StoredFiles.module.css'
import { fileInfos, fileNameOf, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { WebPage, webPageOf } from '../masks/files/WebPage.tsx'
import { useMayEdit } from '../masks/mask.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { StoredText } from '../masks/preview/StoredText.tsx'
import type { DataShape } from '../model/fields.ts'
import { documentRecord } from '../records/document.ts'
import { markedAsHtml } from '../ui/richText/emailHtml.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const thumbnail = { id: null, filename: null, fileInfos } as const
const fields = {
  id: null,
  userId: null,
  note: null,
  noteHtml: null,
  filePath: null,
  fileInfos,
  thumbnail,
  childDocuments: [{ id: null, noteHtml: null, fileInfos, thumbnail }],
} as const satisfies DataShape<'document'>

/** The files of a document and its child documents, or the web page that it links to. */
export const DocumentPreview = (props: PreviewProps) => (
  <PreviewForm {...props} showsOne record={documentRecord} fields={fields} title="note" substitute={fileNameOf}>
    <DocumentFiles />
  </PreviewForm>
)

interface DocumentFile extends StoredFile {
  noteHtml?: string | null
}

function DocumentFiles() {
  const mayEdit = useMayEdit()
  const document = useWatch() as DocumentFile & { filePath?: string | null; childDocuments?: DocumentFile[] | null }
  const page = webPageOf(document)
  if (page) return <WebPage address={page} canOpenElsewhere={mayEdit} />
  return (
    <StoredFiles
      hasOverview
      files={[document, ...(document.childDocuments ?? [])]}
      canOpenElsewhere={mayEdit}
      pdfToMark={({ id }) =>
        mayEdit ? { entityType: 'document', entityId: Number(document.id), docId: Number(id) } : undefined
      }
      note={({ noteHtml }) => noteHtml && <StoredText value={markedAsHtml(noteHtml)} className={css.note} />}
    />
  )
}
