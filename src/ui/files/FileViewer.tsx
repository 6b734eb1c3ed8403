import { Suspense, useState } from 'react'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { useT } from '../../i18n/texts.ts'
import { ComingPart } from '../waiting/Coming.tsx'
import { lazyImport } from '../waiting/lazy.tsx'
import css from './FileViewer.module.css'
import { Picture } from './Picture.tsx'

const PdfPages = lazyImport(() => import('./PdfPages.tsx'), 'PdfPages')
const StoredMail = lazyImport(() => import('./StoredMail.tsx'), 'StoredMail')

export interface ViewedFile {
  name: string
  /** The address of the preview that the server has created. */
  url?: string | null
  /** In the server's spelling. It decides how the file is shown, not the file name. */
  mimeType?: string | null
  /** The record exists, but its file does not. */
  isMissing?: boolean
}

const PDF = 'application/pdf'
const MAIL = 'application/json; type=EmailPreview'
/** A web page that is stored like a file. */
export const WEB_PAGE = 'text/uri-list'
const pictureTypes = ['image/jpeg', 'image/png', 'image/svg+x', 'image/webp']
const shownTypes = [PDF, MAIL, WEB_PAGE, ...pictureTypes]

export const isPicture = ({ mimeType }: Pick<ViewedFile, 'mimeType'>) => pictureTypes.includes(mimeType ?? '')
// A page served over https cannot embed pages served over http.
export const canBeShown = ({ url, mimeType }: Pick<ViewedFile, 'url' | 'mimeType'>) =>
  !!url && shownTypes.includes(mimeType ?? '') && (mimeType !== WEB_PAGE || /^https:/i.test(url))

/** Shows the content of a file. */
export function FileViewer({ name, url, mimeType, isMissing }: ViewedFile) {
  const t = useT()
  const isShown = canBeShown({ url, mimeType })
  const isWebPage = mimeType === WEB_PAGE
  const local = useAuthenticatedObjectUrl(isShown && !isWebPage ? url : undefined)
  if (!isShown) {
    const reason = isWebPage ? 'FILES.PAGE_NOT_SHOWN' : isMissing ? 'MASK.NO_PREVIEWFILE' : 'MASK.NO_PREVIEW_DOWNLOAD'
    return <p className={css.text}>{t(reason)}</p>
  }
  // Embeds the foreign page without scripts and without a referrer.
  if (isWebPage)
    return <iframe key={url} className={css.page} title={name} src={url!} sandbox="" referrerPolicy="no-referrer" />
  if (local === undefined) return <ComingPart />
  return <LocalFile key={url} address={url!} url={local} name={name} mimeType={mimeType} />
}

interface LocalFileProps extends Pick<ViewedFile, 'name' | 'mimeType'> {
  address: string
  /** Null when the file could not be loaded. */
  url: string | null
}

function LocalFile({ address, url, name, mimeType }: LocalFileProps) {
  const t = useT()
  const [broken, setBroken] = useState<string>()
  const onError = () => setBroken(url!)
  if (!url || url === broken) return <p className={css.text}>{t('PDF_PREVIEW.LOADING_ERROR')}</p>
  if (mimeType !== PDF && mimeType !== MAIL) return <Picture url={url} name={name} onError={onError} />
  return (
    <Suspense fallback={<ComingPart />}>
      {mimeType === PDF ? (
        <PdfPages url={url} name={name} onError={onError} />
      ) : (
        <StoredMail address={address} url={url} onError={onError} Viewer={FileViewer} />
      )}
    </Suspense>
  )
}
