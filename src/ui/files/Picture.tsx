import { useLayoutEffect, useRef, useState } from 'react'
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
