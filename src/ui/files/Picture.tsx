import { useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../lib/numbers.ts'
import css from './FileViewer.module.css'
import { type Point, useViewGestures } from './useViewGestures.ts'
import { ZoomBar } from './ZoomBar.tsx'

interface Props {
  name: string
  url: string
  onError: () => void
  /** Told whether it is larger than there is room. */
  onZoom?: (isZoomed: boolean) => void
}

const STEP = 1.5

/** A picture as large as there is room, or up to five times that. */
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
