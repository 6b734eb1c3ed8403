import { Save } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { notify } from '../../../core/notify.ts'
import { useDocumentTitle } from '../../../core/pageTitle.ts'
import { uploadProblem } from '../../../core/uploadProblem.ts'
import { useAuthenticatedObjectUrl, useFileNews } from '../../../data/fileContent.ts'
import { useUpdateFile } from '../../../data/files.tsx'
import { useDataProvider } from '../../../data/useDataProvider.ts'
import { useT } from '../../../i18n/texts.ts'
import button from '../../../ui/buttons/button.module.css'
import { IconButtonWithTooltip } from '../../../ui/buttons/IconButtonWithTooltip.tsx'
import { Tooltip } from '../../../ui/layers/Tooltip.tsx'
import { CloseIcon } from '../../../ui/look/icons.tsx'
import page from '../../../ui/look/page.module.css'
import text from '../../../ui/look/text.module.css'
import { useHistoryStack } from '../../../ui/stack/StackProvider.tsx'
import { ComingPart } from '../../../ui/waiting/Coming.tsx'
import { Spinner } from '../../../ui/waiting/Spinner.tsx'
import { MaskBanner } from '../../frame/MaskBanner.tsx'
import { useUnsavedChangesGuard } from '../../saving/useUnsavedChangesGuard.tsx'
import { isUnnoticed } from '../../saving/versions.ts'
import css from './PdfEditorPage.module.css'
import { type PdfEditor, PdfViewerFrame } from './PdfViewerFrame.tsx'
import { kinds, type PdfTarget } from './pdfTarget.ts'

/** Annotates a stored PDF. Saving replaces the file. */
export function PdfEditorPage({ entityType, entityId, docId }: PdfTarget) {
  const t = useT()
  const { fields, filesOf, fileType } = kinds[entityType]
  const request = { untyped: true, entity: entityType, data: fields, filter: [{ id: { $eq: entityId } }] } as const
  const { data, pending } = useDataProvider(request)
  const [record] = data
  const file = record && filesOf(record).find(({ id }) => String(id) === String(docId))
  const address = file?.fileInfos?.previewUrl
  useFileNews(entityType, entityId, [address])
  const stored = useAuthenticatedObjectUrl(address)
  // Keeps the opened file, even if the stored one changes, so that the annotations are not lost.
  const [url, setUrl] = useState(stored)
  if (!url && stored !== url) setUrl(stored)
  /** Set when the file is open; null if it could not be opened. */
  const [editor, setEditor] = useState<PdfEditor | null>()
  const [progress, setProgress] = useState<'saving' | 'saved'>()
  const isReplaced = !!url && stored !== url && progress !== 'saved'
  const warned = useRef(0)
  useLayoutEffect(() => {
    if (isReplaced) warned.current = Date.now()
  }, [isReplaced])
  const updateFile = useUpdateFile()
  const { close, onClose, setObjectionListener } = useHistoryStack()
  // The page cannot tell whether there are annotations, so it always asks before closing.
  useUnsavedChangesGuard(!!editor)
  useDocumentTitle(t('COMMON.PDF_EDITOR'), { priority: 1 })

  const save = async () => {
    if (!editor || !file || isUnnoticed(warned.current)) return
    setProgress('saving')
    try {
      const { blob } = await editor.downloadOrSave()
      const { fileEntityFilename: name = `${docId}.pdf` } = file.fileInfos
      const place = { fileType, code: docId, address, entity: entityType, recordId: entityId }
      await updateFile(new File([blob], name, { type: blob.type }), place)
      setProgress('saved')
      setObjectionListener(null)
      onClose()
    } catch (error) {
      setProgress(undefined)
      const text = uploadProblem(error, file.fileInfos.fileEntityFilename ?? '', t('PDF_EDITOR.NOT_SAVED'))
      notify({ text, variant: 'error', error: error as Error })
    }
  }
  return (
    <section className={page.page} aria-label={t('COMMON.PDF_EDITOR')}>
      <header className={`${page.head} ${page.ruled}`}>
        <IconButtonWithTooltip
          quiet
          icon={progress ? <Spinner /> : <CloseIcon size={20} />}
          tooltip={t('ALERTS.CLOSE')}
          disabled={!!progress}
          onClick={() => void close()}
        />
        <h1 className={`${text.heading3} ${css.title}`}>{t('COMMON.PDF_EDITOR')}</h1>
        <Tooltip title={t('COMMON.SAVE')} placement="bottom">
          <button
            type="button"
            className={button.primary}
            disabled={!!progress || !editor}
            aria-busy={!!progress}
            onClick={() => void save()}
          >
            <Save strokeWidth={1.75} aria-hidden />
            {t('INPUTS.SAVE')}
          </button>
        </Tooltip>
      </header>
      {isReplaced && <MaskBanner title={t('MASK.RECORD_CHANGED')} text={t('MASK.RECORD_CHANGED_HINT')} />}
      {url && editor !== null ? (
        <PdfViewerFrame url={url} isClosed={!!progress} onOpen={setEditor} onError={() => setEditor(null)} />
      ) : url !== undefined || (!pending && !address) ? (
        <p className={css.message}>{t('PDF_PREVIEW.LOADING_ERROR')}</p>
      ) : (
        <ComingPart />
      )}
    </section>
  )
}
