import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../lib/numbers.ts'
import css from './FileViewer.module.css'
import { type Point, useViewGestures } from './useViewGestures.ts'
import { ZoomBar } from './ZoomBar.tsx'

interface Props {
  name: string
  url: string
  onError: () => void
  /** Called with whether the picture is larger than its area. */
  onZoom?: (isZoomed: boolean) => void
}

const STEP = 1.5

/** Shows a picture that fits its area and can be enlarged up to five times. */
export function Picture({ name, url, onError, onZoom }: Props) {
  const scroller = useRef<HTMLDivElement>(null)
  const [view, setView] = useState<{ scale: number; origin?: Point }>({ scale: 1 })
  const { scale, origin } = view
  const zoomTo = (wanted: number, origin?: Point) => {
    const scale = clamp(wanted, 1, 5)
    setView({ scale, origin })
    onZoom?.(scale > 1)
  }
  useViewGestures(scroller, { scale: () => scale, zoomTo })
  useKeptMiddle(scroller)

  const last = useRef(scale)
  useLayoutEffect(() => {
    const box = scroller.current!
    const ratio = scale / last.current
    last.current = scale
    const { left, top, width, height } = box.getBoundingClientRect()
    const [x, y] = origin ? [origin[0] - left, origin[1] - top] : [width / 2, height / 2]
    box.scrollTo((box.scrollLeft + x) * ratio - x, (box.scrollTop + y) * ratio - y)
  }, [scale, origin])

  return (
    <div className={css.pages}>
      <div ref={scroller} className={css.scroller}>
        <div className={css.zoomed} style={{ transform: `scale(${scale})` }}>
          <img className={css.picture} src={url} alt={name} draggable={false} onError={onError} />
        </div>
      </div>
      <ZoomBar onZoom={(direction) => zoomTo(scale * STEP ** direction)} />
    </div>
  )
}

/** Keeps the part of the picture that the user looks at when the area changes its size, as when a phone is turned. */
function useKeptMiddle(scroller: RefObject<HTMLDivElement | null>) {
  useEffect(() => {
    const box = scroller.current!
    const picture = box.querySelector('img')!
    /** The middle of the area within the picture, as parts of its width and height. */
    const findMiddle = () => {
      const [area, shown] = [box.getBoundingClientRect(), picture.getBoundingClientRect()]
      const x = (area.left + area.width / 2 - shown.left) / shown.width
      const y = (area.top + area.height / 2 - shown.top) / shown.height
      return { x, y, shown }
    }
    let seen = { x: 0.5, y: 0.5 }
    let width = box.clientWidth
    const remember = () => {
      // After a turn, the browser can scroll before the observer below has run.
      if (box.clientWidth === width) seen = findMiddle()
    }
    box.addEventListener('scroll', remember, { passive: true })
    const size = new ResizeObserver(() => {
      width = box.clientWidth
      const { x, y, shown } = findMiddle()
      box.scrollBy((seen.x - x) * shown.width, (seen.y - y) * shown.height)
    })
    size.observe(box)
    return () => {
      box.removeEventListener('scroll', remember)
      size.disconnect()
    }
  }, [scroller])
}
