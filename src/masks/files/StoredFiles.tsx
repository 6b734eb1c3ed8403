import { ChevronLeft, ChevronRight, FilePen } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useAuthenticatedObjectUrl, useFileNews } from '../../data/fileContent.ts'
import { useT } from '../../i18n/texts.ts'
import { splitFileName } from '../../lib/files.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { FileTypeIcon } from '../../ui/files/FileTypeIcon.tsx'
import { isPicture } from '../../ui/files/FileViewer.tsx'
import { ArrowBackIcon } from '../../ui/look/icons.tsx'
import { useMask } from '../mask.tsx'
import type { PdfTarget } from './pdfEditor/pdfTarget.ts'
import { usePdfEditor } from './pdfEditor/usePdfEditor.tsx'
import css from './StoredFiles.module.css'

/** What has to be loaded of a file to show it. */
export const fileInfos = {
  fileEntityFilename: null,
  previewUrl: null,
  previewMimeType: null,
  downloadUrl: null,
  fileServiceProviderInfos: { id: null, exists: null, fileName: null, fspUrl: null },
} as const

type FileInfos = {
  [field in Exclude<keyof typeof fileInfos, 'fileServiceProviderInfos'>]?: string | null
} & { fileServiceProviderInfos?: { exists?: boolean | null; fileName?: string | null; fspUrl?: string | null } | null }

/** Whatever holds a file: a document, a letter, a receipt. */
export interface StoredFile {
  id: number | string
  fileInfos?: FileInfos | null
  /** A small picture of it. */
  thumbnail?: { fileInfos?: FileInfos | null } | null
  /** Known where the file itself does not tell. */
  mimeType?: string | null
}

interface Props<F extends StoredFile> {
  files: readonly F[]
  /** What they are, where nothing around says it. */
  title?: string
  /** Several files are first shown side by side, to choose from. */
  hasOverview?: boolean
  canFillScreen?: boolean
  /** Whether they may be opened in another program, where they could be changed. */
  canOpenElsewhere?: boolean
  /** The name, without its ending, under which a file is saved in place of its own. */
  saveAs?: string | null
  /** What is opened to mark a PDF; undefined where that is not allowed. */
  pdfToMark?: (file: F) => PdfTarget | undefined
  /** Further buttons for a file. */
  tools?: (file: F) => ReactNode
  /** Stands below a file. */
  note?: (file: F) => ReactNode
}

/** The files of a record, one at a time. Which one is shown is known by its id: others may come before it meanwhile. */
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
              <span className={css.name} title={nameOf(each)}>
                {nameOf(each)}
              </span>
            </button>
          </li>
        ))}
      </ul>
    )

  const place = files.indexOf(file)
  const step = (by: number) => choose(files.at((place + by) % files.length)!.id)
  const { previewUrl, previewMimeType, downloadUrl, fileServiceProviderInfos: service } = file.fileInfos!
  const name = nameOf(file)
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
        externalUrl: canOpenElsewhere ? service?.fspUrl : undefined,
      }}
      before={
        <>
          {title && <b className={css.title}>{title}</b>}
          {hasOverview && isSeveral && (
            <IconButtonWithTooltip
              quiet
              icon={<ArrowBackIcon size={20} />}
              tooltip={t('FILES.ALL')}
              onClick={() => choose(undefined)}
            />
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
      {url ? <img src={url} alt="" /> : <FileTypeIcon fileType={splitFileName(nameOf(file)).extension} />}
    </span>
  )
}

const nameOf = ({ fileInfos }: StoredFile) =>
  fileInfos?.fileEntityFilename ?? fileInfos?.fileServiceProviderInfos?.fileName ?? ''
