import { Save } from 'lucide-react'
import { useRef, useState } from 'react'
import { notify } from '../../../core/notify.ts'
import { useDocumentTitle } from '../../../core/pageTitle.ts'
import { useAuthenticatedObjectUrl } from '../../../data/fileContent.ts'
import { useUpdateFile } from '../../../data/files.tsx'
import { useDataProvider } from '../../../data/useDataProvider.ts'
import { useT } from '../../../i18n/texts.ts'
import button from '../../../ui/button.module.css'
import { CenteredLoader } from '../../../ui/CenteredLoader.tsx'
import { IconButtonWithTooltip } from '../../../ui/IconButtonWithTooltip.tsx'
import { CloseIcon } from '../../../ui/icons.tsx'
import page from '../../../ui/page.module.css'
import { Spinner } from '../../../ui/Spinner.tsx'
import { useHistoryStack } from '../../../ui/stack/StackProvider.tsx'
import { Tooltip } from '../../../ui/Tooltip.tsx'
import text from '../../../ui/text.module.css'
import { useUnsavedChangesGuard } from '../../useUnsavedChangesGuard.tsx'
import css from './PdfEditorPage.module.css'
import { type PdfEditor, PdfViewerFrame } from './PdfViewerFrame.tsx'
import { kinds, type PdfTarget } from './pdfTarget.ts'

/** A stored PDF with the tools to mark it; what was marked takes the place of the file. */
export function PdfEditorPage({ entityType, entityId, docId }: PdfTarget) {
  const t = useT()
  const { fields, filesOf, fileType } = kinds[entityType]
  const request = { untyped: true, entity: entityType, data: fields, filter: [{ id: { $eq: entityId } }] } as const
  const { data, pending } = useDataProvider(request)
  const [record] = data
  const file = record && filesOf(record).find(({ id }) => String(id) === String(docId))
  const url = useAuthenticatedObjectUrl(file?.fileInfos?.previewUrl)
  const editor = useRef<PdfEditor>(undefined)
  const [isSaving, setSaving] = useState(false)
  const updateFile = useUpdateFile()
  const { close, onClose, setObjectionListener } = useHistoryStack()
  // Nobody but the viewer knows whether something was marked.
  useUnsavedChangesGuard(!!url)
  useDocumentTitle(t('COMMON.PDF_EDITOR'), { priority: 1 })

  const tellUnreadable = (error?: Error) => notify({ text: t('PDF_PREVIEW.LOADING_ERROR'), variant: 'error', error })
  const save = async () => {
    if (!editor.current || !file) return
    setSaving(true)
    try {
      const { blob } = await editor.current.downloadOrSave()
      const { fileEntityFilename: name = `${docId}.pdf`, previewUrl } = file.fileInfos
      const stored = { fileType, code: docId, address: previewUrl, entity: entityType, recordId: entityId }
      await updateFile(new File([blob], name, { type: blob.type }), stored)
      setObjectionListener(null)
      onClose()
    } catch (error) {
      notify({ text: t('PDF_EDITOR.NOT_SAVED'), variant: 'error', error: error as Error })
    } finally {
      setSaving(false)
    }
  }
  return (
    <section className={page.page} aria-label={t('COMMON.PDF_EDITOR')}>
      <header className={`${page.head} ${page.ruled}`}>
        <IconButtonWithTooltip
          quiet
          icon={isSaving ? <Spinner /> : <CloseIcon size={20} />}
          tooltip={t('ALERTS.CLOSE')}
          disabled={isSaving}
          onClick={() => void close()}
        />
        <h1 className={`${text.heading3} ${css.title}`}>{t('COMMON.PDF_EDITOR')}</h1>
        <Tooltip title={t('COMMON.SAVE')} placement="bottom">
          <button
            type="button"
            className={button.primary}
            disabled={isSaving || !url}
            aria-busy={isSaving}
            onClick={() => void save()}
          >
            <Save strokeWidth={1.75} aria-hidden />
            {t('INPUTS.SAVE')}
          </button>
        </Tooltip>
      </header>
      {url ? (
        <PdfViewerFrame
          url={url}
          onEditorInit={(found) => {
            editor.current = found
          }}
          onError={tellUnreadable}
        />
      ) : url === null || (!pending && !file?.fileInfos?.previewUrl) ? (
        <p className={css.message}>{t('PDF_PREVIEW.LOADING_ERROR')}</p>
      ) : (
        <CenteredLoader />
      )}
    </section>
  )
}
