import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
// oxlint-disable-next-line import/default -- the bundler makes the address
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url'
import { EventBus, PDFViewer } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs'
import 'pdfjs-dist/legacy/web/pdf_viewer.css'
import { useEffect, useEffectEvent, useRef } from 'react'
import css from './FileViewer.module.css'

GlobalWorkerOptions.workerSrc = workerUrl

interface Props {
  name: string
  url: string
  onError: () => void
}

/** The pages of a PDF below one another, as wide as there is room. Only those in sight are drawn. */
export function PdfPages({ name, url, onError }: Props) {
  const scroller = useRef<HTMLDivElement>(null)
  const onFailure = useEffectEvent(onError)

  useEffect(() => {
    const container = scroller.current!
    const eventBus = new EventBus()
    const viewer = new PDFViewer({ container, eventBus, textLayerMode: 1, removePageBorders: true })
    const fit = () => {
      if (viewer.pagesCount) viewer.currentScaleValue = 'page-width'
    }
    eventBus.on('pagesinit', fit)
    const size = new ResizeObserver(fit)
    size.observe(container)

    const loading = getDocument({ url })
    let isClosed = false
    loading.promise.then(
      (pdf) => isClosed || viewer.setDocument(pdf),
      (error: unknown) => {
        if (isClosed) return
        console.debug('A PDF could not be read.', error)
        onFailure()
      },
    )
    return () => {
      isClosed = true
      size.disconnect()
      viewer.cleanup()
      void loading.destroy()
    }
  }, [url])

  return (
    <section className={css.pages} aria-label={name}>
      <div ref={scroller} className={css.scroller}>
        <div className="pdfViewer" />
      </div>
    </section>
  )
}
