import { ChevronLeft, ChevronRight, FilePen } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useAuthenticatedObjectUrl, useFileNews } from '../../data/fileContent.ts'
import { tabAddress } from '../../data/tabAddress.ts'
import { useT } from '../../i18n/texts.ts'
import { splitFileName } from '../../lib/files.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { FileTypeIcon } from '../../ui/files/FileTypeIcon.tsx'
import { isPicture } from '../../ui/files/FileViewer.tsx'
import { Layer } from '../../ui/layers/layers.tsx'
import { ArrowBackIcon } from '../../ui/look/icons.tsx'
import { useMask } from '../mask.tsx'
import type { PdfTarget } from './pdfEditor/pdfTarget.ts'
import { usePdfEditor } from './pdfEditor/usePdfEditor.tsx'
import css from './StoredFiles.module.css'

/** The fields of a file that are needed to show it. */
export const fileInfos = {
  fileEntityFilename: null,
  previewUrl: null,
  previewMimeType: null,
  downloadUrl: null,
  fileServiceProviderInfos: { id: null, exists: null, fileName: null, fspUrl: null, mimeType: null },
} as const

type FileInfos = {
  [field in Exclude<keyof typeof fileInfos, 'fileServiceProviderInfos'>]?: string | null
} & {
  fileServiceProviderInfos?: {
    exists?: boolean | null
    fileName?: string | null
    fspUrl?: string | null
    mimeType?: string | null
  } | null
}

/** A record that contains a file: a document, a letter, a receipt. */
export interface StoredFile {
  id: number | string
  fileInfos?: FileInfos | null
  /** A thumbnail of the file. */
  thumbnail?: { fileInfos?: FileInfos | null } | null
  /** Set if the file itself does not contain its type. */
  mimeType?: string | null
}

interface Props<F extends StoredFile> {
  files: readonly F[]
  /** Only needed if no heading above the files names them. */
  title?: string
  /** Begins with an overview if there are several files. */
  hasOverview?: boolean
  canFillScreen?: boolean
  /** Allows opening files in another program, where they could be changed. */
  canOpenElsewhere?: boolean
  /** The name for a saved file, without extension. Replaces its own name. */
  saveAs?: string | null
  /** The PDF that the editor opens; undefined if it cannot be edited. */
  pdfToMark?: (file: F) => PdfTarget | undefined
  /** Further buttons for a file. */
  tools?: (file: F) => ReactNode
  /** Shown below a file. */
  note?: (file: F) => ReactNode
}

/**
 * Shows the files of a record one at a time. The current file is identified by its id, because files can be added
 * before it.
 */
export function StoredFiles<F extends StoredFile>({
  title,
  hasOverview,
  canFillScreen,
  canOpenElsewhere = true,
  saveAs,
  pdfToMark,
  tools,
  note,
  ...props
}: Props<F>) {
  const t = useT()
  const { baseUrl = '' } = useUser() ?? {}
  const openPdfEditor = usePdfEditor()
  const [chosen, choose] = useState<StoredFile['id']>()
  const files = props.files.filter((file) => file.fileInfos)
  const { entity, id } = useMask()
  useFileNews(
    entity,
    id,
    files.map((file) => file.fileInfos?.previewUrl),
  )
  const isSeveral = files.length > 1
  const file = files.find(({ id }) => id === chosen) ?? (hasOverview && isSeveral ? undefined : files[0])
  if (!files.length) return <p className={css.nothing}>{t('MASK.NO_PREVIEWFILE')}</p>
  if (!file)
    return (
      <ul className={css.overview}>
        {files.map((each) => (
          <li key={each.id}>
            <button type="button" className={css.choice} onClick={() => choose(each.id)}>
              <Thumbnail file={each} />
              <span className={css.name} title={fileNameOf(each)}>
                {fileNameOf(each)}
              </span>
            </button>
          </li>
        ))}
      </ul>
    )

  const place = files.indexOf(file)
  const step = (by: number) => choose(files.at((place + by) % files.length)!.id)
  const { previewUrl, previewMimeType, downloadUrl, fileServiceProviderInfos: service } = file.fileInfos!
  const name = fileNameOf(file)
  const { extension } = splitFileName(name)
  const pdf = previewUrl && extension.toLowerCase() === 'pdf' ? pdfToMark?.(file) : undefined
  return (
    <FileFrame
      canFillScreen={canFillScreen}
      file={{
        name,
        url: previewUrl,
        mimeType: previewMimeType ?? file.mimeType,
        isMissing: !service?.exists && !downloadUrl,
        downloadUrl,
        saveAs: saveAs ? [saveAs, extension].filter(Boolean).join('.') : undefined,
        externalUrl: canOpenElsewhere && service ? tabAddress(service, baseUrl) : undefined,
      }}
      before={
        <>
          {title && <b className={css.title}>{title}</b>}
          {hasOverview && isSeveral && (
            <>
              <Layer leave={() => choose(undefined)} />
              <IconButtonWithTooltip
                quiet
                icon={<ArrowBackIcon size={20} />}
                tooltip={t('FILES.ALL')}
                onClick={() => choose(undefined)}
              />
            </>
          )}
        </>
      }
      after={
        <>
          {tools?.(file)}
          {pdf && (
            <IconButtonWithTooltip
              icon={<FilePen size={18} />}
              tooltip={t('COMMON.EDIT_COPY')}
              onClick={() => openPdfEditor(pdf)}
            />
          )}
          {isSeveral && (
            <span className={css.pager}>
              <IconButtonWithTooltip
                quiet
                icon={<ChevronLeft size={20} />}
                tooltip={t('FILES.PREVIOUS')}
                onClick={() => step(-1)}
              />
              {place + 1}/{files.length}
              <IconButtonWithTooltip
                quiet
                icon={<ChevronRight size={20} />}
                tooltip={t('FILES.NEXT')}
                onClick={() => step(1)}
              />
            </span>
          )}
        </>
      }
    >
      {note?.(file)}
    </FileFrame>
  )
}

function Thumbnail({ file }: { file: StoredFile }) {
  const { fileInfos, thumbnail } = file
  const own = isPicture({ mimeType: fileInfos?.previewMimeType }) ? fileInfos?.previewUrl : undefined
  const url = useAuthenticatedObjectUrl(thumbnail?.fileInfos?.previewUrl ?? own)
  return (
    <span className={css.thumbnail}>
      {url ? <img src={url} alt="" /> : <FileTypeIcon fileType={splitFileName(fileNameOf(file)).extension} />}
    </span>
  )
}

export const fileNameOf = ({ fileInfos }: Pick<StoredFile, 'fileInfos'>) =>
  fileInfos?.fileEntityFilename ?? fileInfos?.fileServiceProviderInfos?.fileName ?? ''
