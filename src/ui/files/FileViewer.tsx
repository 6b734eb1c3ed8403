import { Suspense, useState } from 'react'
import { useAuthenticatedObjectUrl } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { CenteredLoader } from '../CenteredLoader.tsx'
import { lazyImport } from '../lazy.tsx'
import css from './FileViewer.module.css'

const PdfPages = lazyImport(() => import('./PdfPages.tsx'), 'PdfPages')

interface Props {
  name: string
  /** What the server has made of the file for looking at it. */
  url?: string | null
  /** As the server spells it: this, not the file's name, tells what can be shown. */
  mimeType?: string | null
}

const PDF = 'application/pdf'
const shownTypes = [PDF, 'image/jpeg', 'image/png', 'image/svg+x', 'image/webp']

/** Shows what is in a file. */
export function FileViewer({ name, url, mimeType }: Props) {
  const t = useT()
  const canBeShown = !!url && shownTypes.includes(mimeType ?? '')
  const local = useAuthenticatedObjectUrl(canBeShown ? url : undefined)
  if (!canBeShown) return <p className={css.text}>{t('MASK.NO_PREVIEW_DOWNLOAD')}</p>
  if (local === undefined) return <CenteredLoader />
  return <LocalFile key={local} url={local} name={name} isPdf={mimeType === PDF} />
}

function LocalFile({ url, name, isPdf }: { url: string | null; name: string; isPdf: boolean }) {
  const t = useT()
  const [isBroken, setBroken] = useState(!url)
  const onError = () => setBroken(true)
  if (!url || isBroken) return <p className={css.text}>{t('PDF_PREVIEW.LOADING_ERROR')}</p>
  if (!isPdf) return <img className={css.picture} src={url} alt={name} onError={onError} />
  return (
    <Suspense fallback={<CenteredLoader />}>
      <PdfPages url={url} name={name} onError={onError} />
    </Suspense>
  )
}
