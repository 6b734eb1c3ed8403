import { useWatch } from 'react-hook-form'
import { notify } from '../core/notify.ts'
import { useHttpClient } from '../core/userHttp.ts'
import { downloadFile } from '../data/files.tsx'
import type { AnyRecord, AnyShape } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import type { EntityType } from '../model/index.ts'
import { FileTypeIcon } from '../tables/grid/FileTypeIcon.tsx'
import type { PreviewProps } from '../ui/screens.tsx'
import css from './previews.module.css'

const fileInfos = {
  fileEntityFilename: null,
  downloadUrl: null,
  fileServiceProviderInfos: { id: null, fileName: null },
} as const
const archivePdf = [{ id: null, fileInfos }] as const

/** Where each kind of document keeps its files. */
const receipts = { id: null, note: null, userId: null, belegList: [{ id: null, parentId: null, fileInfos }] } as const
const withoutFiles = { id: null, note: null } as const
const ofInvoice = { id: null, note: null, invoice: { id: null, archivePdf } } as const
const ofDocument = { id: null, note: null, archivePdf } as const
const fieldsOfKind: Partial<Record<EntityType, AnyShape>> = {
  inboundInvoice: receipts,
  ra: ofInvoice,
  productionContract: withoutFiles,
}

/** The papers of one offer, order or invoice, as they left the house or came in. */
export const ErpDocumentPreview = (props: PreviewProps) => (
  <PreviewForm {...props} ids={props.ids.slice(0, 1)} fields={fieldsOfKind[props.entity] ?? ofDocument} title="note">
    <Files />
  </PreviewForm>
)

function Files() {
  const t = useT()
  const client = useHttpClient()
  const [received, archived, invoice] = useWatch({ name: ['belegList', 'archivePdf', 'invoice'] })
  // Some kinds have one paper, others several.
  const files: AnyRecord[] = [received ?? archived ?? invoice?.archivePdf ?? []].flat()
  const download = (address: string, name: string) =>
    downloadFile(address, name, client).catch((error: Error) =>
      notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error }),
    )
  // Originals stand before the copies that were marked.
  const sorted = files
    .filter((file) => file.fileInfos)
    .toSorted((one, other) => Number(!!one.parentId) - Number(!!other.parentId))
  if (!sorted.length) return <p className={css.nothing}>{t('MASK.NO_PREVIEWFILE')}</p>
  return sorted.map(({ id, fileInfos }) => {
    const stored: string = fileInfos.fileEntityFilename ?? ''
    const name: string = fileInfos.fileServiceProviderInfos?.fileName ?? stored
    return (
      <button
        key={id}
        type="button"
        className={css.file}
        disabled={!fileInfos.downloadUrl}
        onClick={() => void download(fileInfos.downloadUrl, name)}
      >
        <FileTypeIcon fileType={name.split('.').at(-1) ?? ''} />
        <span title={name}>{name}</span>
      </button>
    )
  })
}
