import { use } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../core/user.tsx'
import { permissionRules } from '../data/permissions.ts'
import type { AnyShape } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import css from '../masks/files/StoredFiles.module.css'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { PreviewForm, ReadingContext } from '../masks/preview/PreviewForm.tsx'
import type { EntityType } from '../model/index.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const archivePdf = [{ id: null, mimeType: null, fileInfos }] as const

/** The fields with the files, which differ between kinds of documents. */
const receipts = {
  id: null,
  note: null,
  userId: null,
  datevDate: null,
  belegList: [{ id: null, parentId: null, fileInfos }],
} as const
const ofInvoice = { id: null, note: null, invoice: { id: null, archivePdf } } as const
const ofDocument = { id: null, note: null, archivePdf } as const
const fieldsOfKind: Partial<Record<EntityType, AnyShape>> = {
  inboundInvoice: receipts,
  ra: ofInvoice,
}

/** The archived or received PDF files of a document. */
export const ErpDocumentPreview = (props: PreviewProps) => (
  <PreviewForm {...props} showsOne fields={fieldsOfKind[props.entity] ?? ofDocument} title="note">
    <Papers />
  </PreviewForm>
)

interface Paper extends StoredFile {
  /** The id of the original, if this is a marked copy. */
  parentId?: number | string | null
}

function Papers() {
  const t = useT()
  const user = useUser()
  const record = useWatch()
  const { id, note, belegList: received, archivePdf, invoice, datevDate } = record
  // Some kinds have a single file, others a list.
  const papers: Paper[] = [received ?? archivePdf ?? invoice?.archivePdf ?? []].flat()
  // Receipts cannot be changed after their transfer to accounting.
  const canMark =
    !use(ReadingContext) && !!received && !datevDate && !!user && permissionRules.canMarkReceipts(user, record)
  return (
    <StoredFiles
      files={papers.toSorted((one, other) => Number(!!one.parentId) - Number(!!other.parentId))}
      canFillScreen={useIsScreenFrom('sm')}
      saveAs={note}
      pdfToMark={(paper) => {
        // The original stays unchanged. If there is a marked copy, further marks are added to the copy.
        const copy = papers.find(({ parentId }) => parentId && String(parentId) === String(paper.id)) ?? paper
        return canMark ? { entityType: 'inboundInvoice', entityId: id, docId: Number(copy.id) } : undefined
      }}
      note={({ parentId }) =>
        !!parentId && (
          <p className={css.note}>
            {t('MASK.DOCUMENT_COPY')} | {t('COMMON.DOCUMENT_COPY_EDIT_RIGHTS')}
          </p>
        )
      }
    />
  )
}
