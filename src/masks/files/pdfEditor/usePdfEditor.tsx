import { Suspense } from 'react'
import { useT } from '../../../i18n/texts.ts'
import { useOpenOverlay } from '../../../ui/stack/openOverlay.tsx'
import { ComingPart } from '../../../ui/waiting/Coming.tsx'
import { lazyImport } from '../../../ui/waiting/lazy.tsx'
import type { PdfTarget } from './pdfTarget.ts'

const PdfEditorPage = lazyImport(() => import('./PdfEditorPage.tsx'), 'PdfEditorPage')

/** Opens a stored PDF in the editor over the page. Open views of the file show the annotations when they are saved. */
export function usePdfEditor() {
  const t = useT()
  const openOverlay = useOpenOverlay()
  return (target: PdfTarget) => {
    const view = (
      <Suspense fallback={<ComingPart />}>
        <PdfEditorPage {...target} />
      </Suspense>
    )
    openOverlay({ view, breadcrumbTitle: t('COMMON.PDF_EDITOR'), width: 'screen' })
  }
}
