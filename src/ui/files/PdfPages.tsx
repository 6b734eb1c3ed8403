import { GlobalWorkerOptions, getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
// oxlint-disable-next-line import/default -- the bundler makes the address
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url'
import { EventBus, PDFViewer } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs'
import 'pdfjs-dist/legacy/web/pdf_viewer.css'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { clamp } from '../../lib/numbers.ts'
import css from './FileViewer.module.css'
import { useZoomWheel, ZoomBar } from './ZoomBar.tsx'

GlobalWorkerOptions.workerSrc = workerUrl

interface Props {
  name: string
  url: string
  onError: () => void
}

const STEP = 1.25
const LARGEST = 4

/** The pages of a PDF below one another, as wide as there is room or larger. Only those in sight are drawn. */
export function PdfPages({ name, url, onError }: Props) {
  const area = useRef<HTMLElement>(null)
  const scroller = useRef<HTMLDivElement>(null)
  const shown = useRef<{ viewer: PDFViewer; smallest: number }>(undefined)
  const [page, setPage] = useState({ number: 1, count: 0 })
  const onFailure = useEffectEvent(onError)

  useEffect(() => {
    const container = scroller.current!
    const eventBus = new EventBus()
    const viewer = new PDFViewer({ container, eventBus, textLayerMode: 1, removePageBorders: true })
    const fit = () => {
      if (!viewer.pagesCount) return
      viewer.currentScaleValue = 'page-width'
      shown.current = { viewer, smallest: viewer.currentScale }
    }
    const count = () => setPage({ number: viewer.currentPageNumber, count: viewer.pagesCount })
    eventBus.on('pagesinit', fit)
    eventBus.on('pagesinit', count)
    eventBus.on('pagechanging', count)
    // Not the scroller's own: its bars come and go with the zoom.
    const size = new ResizeObserver(fit)
    size.observe(area.current!)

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
      shown.current = undefined
      size.disconnect()
      viewer.cleanup()
      void loading.destroy()
    }
  }, [url])

  const zoom = (direction: 1 | -1, origin?: [x: number, y: number]) => {
    if (!shown.current) return
    const { viewer, smallest } = shown.current
    const scale = clamp(viewer.currentScale * STEP ** direction, smallest, Math.max(smallest, LARGEST))
    viewer.updateScale({ scaleFactor: scale / viewer.currentScale, origin, drawingDelay: 200 })
  }
  useZoomWheel(scroller, zoom)

  return (
    <section ref={area} className={css.pages} aria-label={name}>
      <div ref={scroller} className={css.scroller}>
        <div className="pdfViewer" />
      </div>
      {page.count > 0 && (
        <ZoomBar onZoom={zoom}>
          <span className={css.count}>
            {page.number} / {page.count}
          </span>
        </ZoomBar>
      )}
    </section>
  )
}
