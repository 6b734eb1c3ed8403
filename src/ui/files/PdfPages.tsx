import { GlobalWorkerOptions, getDocument, type PDFDocumentProxy, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs'
// oxlint-disable-next-line import/default -- the bundler makes the address
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url'
import { EventBus, PDFViewer } from 'pdfjs-dist/legacy/web/pdf_viewer.mjs'
import 'pdfjs-dist/legacy/web/pdf_viewer.css'
import { use, useEffect, useEffectEvent, useRef, useState } from 'react'
import { clamp } from '../../lib/numbers.ts'
import { ComingPart } from '../waiting/Coming.tsx'
import css from './FileViewer.module.css'
import { type PageFrame, PdfTextmarkLayer, PdfTextmarksContext } from './PdfTextmarkLayer.tsx'
import { type Point, useViewGestures } from './useViewGestures.ts'
import { ZoomBar } from './ZoomBar.tsx'

GlobalWorkerOptions.workerSrc = workerUrl

interface Props {
  name: string
  url: string
  onError: () => void
}

const STEP = 1.25
const LARGEST = 4

/**
 * Shows the pages of a PDF below each other and draws only the visible ones. The pages fill the width and can be
 * zoomed. A new address means a new version of the same document: the old one stays until the new one has loaded, and
 * the scroll position does not change.
 */
export function PdfPages({ name, url, onError }: Props) {
  const area = useRef<HTMLElement>(null)
  const scroller = useRef<HTMLDivElement>(null)
  const pages = useRef<HTMLDivElement>(null)
  const shown = useRef<{ viewer: PDFViewer; smallest: number }>(undefined)
  const reader = useRef<{ show: (pdf: PDFDocumentProxy) => void; worker: PDFWorker }>(undefined)
  const [page, setPage] = useState({ number: 1, count: 0 })
  const onFailure = useEffectEvent(onError)
  const textmarks = use(PdfTextmarksContext)
  const [frames, setFrames] = useState<readonly PageFrame[]>([])
  const measure = useEffectEvent(() => {
    if (textmarks) setFrames(Array.from(pages.current!.children, frameOf))
  })

  useEffect(() => {
    const container = scroller.current!
    const frame = area.current!
    const eventBus = new EventBus()
    const viewer = new PDFViewer({
      container,
      viewer: pages.current!,
      eventBus,
      textLayerMode: 1,
      removePageBorders: true,
    })
    const fit = () => {
      if (!viewer.pagesCount || !container.clientWidth) return
      viewer.currentScaleValue = 'page-width'
      shown.current = { viewer, smallest: viewer.currentScale }
    }
    const count = () => setPage({ number: viewer.currentPageNumber, count: viewer.pagesCount })
    eventBus.on('pagesinit', fit)
    eventBus.on('pagesinit', count)
    eventBus.on('pagechanging', count)
    // Pages can have different sizes, which are only known after each has loaded.
    for (const change of ['pagesinit', 'pagesloaded', 'scalechanging']) eventBus.on(change, () => measure())
    // Observes the area, not the scroller: its scroll bars appear and disappear while zooming. The zoom stays when only the
    // height changes, as in Safari when the user searches the page.
    let width = 0
    const size = new ResizeObserver(() => {
      if (frame.clientWidth !== width) fit()
      width = frame.clientWidth
    })
    size.observe(frame)

    // Logs errors only.
    const worker = new PDFWorker({ verbosity: 0 })
    let leave = async () => {}
    const show = (pdf: PDFDocumentProxy) => {
      const { scrollTop } = container
      eventBus.on('pagesinit', () => container.scrollTo({ top: scrollTop }), { once: true })
      void leave()
      leave = lend(pdf)
      viewer.setDocument(pdf)
    }
    reader.current = { show, worker }
    return () => {
      shown.current = undefined
      size.disconnect()
      viewer.setDocument(null as never)
      void leave().then(() => worker.destroy())
    }
  }, [])

  useEffect(() => {
    const { show, worker } = reader.current!
    let isClosed = false
    getDocument({ url, worker }).promise.then(
      (pdf) => (isClosed ? pdf.loadingTask.destroy() : show(pdf)),
      (error: unknown) => {
        if (isClosed) return
        console.debug('A PDF could not be read.', error)
        onFailure()
      },
    )
    return () => {
      isClosed = true
    }
  }, [url])

  const scale = () => shown.current?.viewer.currentScale ?? 1
  const zoomTo = (wanted: number, origin?: Point) => {
    if (!shown.current) return
    const { viewer, smallest } = shown.current
    const next = clamp(wanted, smallest, Math.max(smallest, LARGEST))
    const { left, top } = scroller.current!.getBoundingClientRect()
    viewer.updateScale({
      scaleFactor: next / viewer.currentScale,
      origin: origin && [origin[0] - left, origin[1] - top],
      drawingDelay: 200,
    })
  }
  useViewGestures(scroller, { scale, zoomTo })

  return (
    <section ref={area} className={css.pages} aria-label={name}>
      <div ref={scroller} className={css.scroller}>
        <div className={css.stack}>
          <div ref={pages} className="pdfViewer" />
          {textmarks && <PdfTextmarkLayer {...textmarks} pages={frames} />}
        </div>
      </div>
      {page.count > 0 ? (
        <ZoomBar onZoom={(direction) => zoomTo(scale() * STEP ** direction)}>
          <span className={css.count}>
            {page.number} / {page.count}
          </span>
        </ZoomBar>
      ) : (
        <ComingPart />
      )}
    </section>
  )
}

/**
 * Prepares a document for the viewer and returns a function that closes it. The viewer reports an error for each page
 * that arrives or fails after that, so it no longer receives them.
 */
function lend(pdf: PDFDocumentProxy) {
  const getPage = pdf.getPage.bind(pdf)
  let isLeft = false
  pdf.getPage = (number) =>
    new Promise((resolve, reject) => {
      getPage(number).then(
        (page) => isLeft || resolve(page),
        (error) => isLeft || reject(error),
      )
    })
  return async () => {
    isLeft = true
    // The viewer's other requests must be answered before the document closes. They were sent before this one.
    await getPage(pdf.numPages).catch(() => {})
    await pdf.loadingTask.destroy()
  }
}

const frameOf = (page: Element): PageFrame => {
  const { offsetLeft, offsetTop, clientWidth, clientHeight } = page as HTMLElement
  return { left: offsetLeft, top: offsetTop, width: clientWidth, height: clientHeight }
}
