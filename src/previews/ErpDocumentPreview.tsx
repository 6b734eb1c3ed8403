/*
 * Shows what exists on paper for a business document: its PDF files, or its line items when a kind
 * with a top-level archivePdf has no file. The entity picks the field shape, PreviewForm gets that
 * shape, and Papers reads the resulting record from the surrounding form. Papers then chooses
 * between the file viewer and Positions, which runs its own live query by document id. Shape and
 * choice depend on each other, because the presence of archivePdf in the shape decides whether
 * positions may stand in.
 */
import { use } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../core/user.tsx'
import { useAuthenticatedObjectUrl } from '../data/fileContent.ts'
import { permissionRules } from '../data/permissions.ts'
import type { AnyRecord, AnyShape } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { formatNumber, MOST_DECIMALS } from '../i18n/numbers.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import files from '../masks/files/StoredFiles.module.css'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { PreviewForm, ReadingContext } from '../masks/preview/PreviewForm.tsx'
import type { EntityType } from '../model/index.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import css from './previews.module.css'

const archivePdf = [{ id: null, mimeType: null, fileInfos }] as const

/** The fields with the files, which differ between kinds of documents. */
const receipts = {
  id: null,
  note: null,
  userId: null,
  datevDate: null,
  belegList: [{ id: null, parentId: null, fileInfos }],
} as const
/**
 * The PDF sits one level deeper here, under invoice. A check for archivePdf on this shape is
 * therefore false, and an `ra` without a file gets an empty file view instead of positions.
 */
const ofInvoice = { id: null, note: null, invoice: { id: null, archivePdf } } as const
const ofDocument = { id: null, note: null, archivePdf } as const
const fieldsOfKind: Partial<Record<EntityType, AnyShape>> = {
  inboundInvoice: receipts,
  ra: ofInvoice,
  deliveryNote: { ...ofDocument, signature: { id: null, fileInfos } },
}
/**
 * Kinds without an entry fall back to a plain document with archivePdf, so they can show positions
 * too.
 */
const fieldsOf = (entity: EntityType) => fieldsOfKind[entity] ?? ofDocument

const positions = [{ id: null, number: null, positionKind: null, longtext: null, amount: null, unit: null }] as const

/** The archived or received PDF files of a document, or its positions if it has no file yet. */
export const ErpDocumentPreview = (props: PreviewProps) => (
  <PreviewForm {...props} showsOne fields={fieldsOf(props.entity)} title="note">
    <Papers entity={props.entity} />
  </PreviewForm>
)

interface Paper extends StoredFile {
  /** The id of the original, if this is a marked copy. */
  parentId?: number | string | null
}

function Papers({ entity }: { entity: EntityType }) {
  const t = useT()
  const user = useUser()
  const canFillScreen = useIsScreenFrom('sm')
  const record = useWatch()
  // The sources below are tried in this order, and ?? skips only null and undefined: an empty
  // belegList stays the result. Wrapping and flattening turns one file into [file] and leaves a
  // list [a, b] as it is.
  const { id, note, belegList: received, archivePdf, invoice, datevDate, signature } = record
  // Some kinds have a single file, others a list.
  const papers: Paper[] = [received ?? archivePdf ?? invoice?.archivePdf ?? []].flat()
  // Receipts cannot be changed after their transfer to accounting.
  const canMark =
    !use(ReadingContext) && !!received && !datevDate && !!user && permissionRules.canMarkReceipts(user, record)
  const signed = signature && <Signature file={signature} />
  // An entry in the list is not enough: without fileInfos there is nothing to show, so such papers
  // count as missing.
  if ('archivePdf' in fieldsOf(entity) && !papers.some(({ fileInfos }) => fileInfos))
    return (
      <>
        <Positions {...{ entity, id }} />
        {signed}
      </>
    )
  // Originals come before marked copies, since false sorts as 0 and true as 1. The sort is stable
  // and works on a new array, so the watched form value keeps its order.
  return (
    <StoredFiles
      files={papers.toSorted((one, other) => Number(!!one.parentId) - Number(!!other.parentId))}
      canFillScreen={canFillScreen}
      saveAs={note}
      pdfToMark={(paper) => {
        // The original stays unchanged. If there is a marked copy, further marks are added to the copy.
        const copy = papers.find(({ parentId }) => parentId && String(parentId) === String(paper.id)) ?? paper
        // Ids are compared as strings because they may be numbers or text. With original 7 and a
        // copy 9 whose parentId is '7', marking either one yields docId 9.
        return canMark ? { entityType: 'inboundInvoice', entityId: id, docId: Number(copy.id) } : undefined
      }}
      note={({ parentId }) =>
        parentId ? (
          <p className={files.note}>
            {t('MASK.DOCUMENT_COPY')} | {t('COMMON.DOCUMENT_COPY_EDIT_RIGHTS')}
          </p>
        ) : (
          signed
        )
      }
    />
  )
}

/** The signature of a delivery note. The PDF lacks it if it was printed before. */
function Signature({ file }: { file: StoredFile }) {
  const t = useT()
  // The address can be absent, and then the label appears without a picture.
  const address = useAuthenticatedObjectUrl(file.fileInfos?.previewUrl)
  return (
    <p className={`${files.note} ${css.signature}`}>
      {t('COMMON.SIGNATURE')}
      {address && <img src={address} alt="" />}
    </p>
  )
}

function Positions({ entity, id }: { entity: EntityType; id: number }) {
  const { data, pending } = useDataProvider({
    untyped: true,
    entity,
    live: true,
    data: { id: null, positionList: positions },
    filter: [{ id: { $eq: id } }],
  })
  const rows: AnyRecord[] = data[0]?.positionList ?? []
  // The placeholder is limited to the first load. While newer data is pending, rows that are
  // already there stay visible.
  if (pending && !data.length) return <ComingPart />
  // An empty file list gives a document without positions the same look as one without files.
  if (!rows.length) return <StoredFiles files={[]} />
  return (
    <ol className={css.positions}>
      {rows.map(({ id, number, positionKind, longtext, amount, unit }) => (
        <li key={id} data-kind={positionKind}>
          <span>{number}</span>
          <span>{longtext}</span>
          {!!amount && <span>{`${formatNumber(amount, { minimum: 0, maximum: MOST_DECIMALS })} ${unit ?? ''}`}</span>}
        </li>
      ))}
    </ol>
  )
}
