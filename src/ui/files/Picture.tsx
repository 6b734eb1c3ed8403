import { useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../lib/numbers.ts'
import css from './FileViewer.module.css'
import { useZoomWheel, ZoomBar } from './ZoomBar.tsx'

interface Props {
  name: string
  url: string
  onError: () => void
}

const STEP = 1.5

/** A picture as large as there is room, or up to five times that. */
export function Picture({ name, url, onError }: Props) {
  const scroller = useRef<HTMLDivElement>(null)
  const [scale, setScale] = useState(1)
  const zoom = (direction: 1 | -1) => setScale((before) => clamp(before * STEP ** direction, 1, 5))
  useZoomWheel(scroller, zoom)

  // What is in the middle stays there.
  const last = useRef(scale)
  useLayoutEffect(() => {
    const box = scroller.current!
    const ratio = scale / last.current
    last.current = scale
    const [x, y] = [box.clientWidth / 2, box.clientHeight / 2]
    box.scrollTo((box.scrollLeft + x) * ratio - x, (box.scrollTop + y) * ratio - y)
  }, [scale])

  return (
    <div className={css.pages}>
      <div ref={scroller} className={css.scroller}>
        <div className={css.zoomed} style={{ transform: `scale(${scale})` }}>
          <img className={css.picture} src={url} alt={name} onError={onError} />
        </div>
      </div>
      <ZoomBar onZoom={zoom} />
    </div>
  )
}
