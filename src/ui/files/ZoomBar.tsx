import { ZoomIn, ZoomOut } from 'lucide-react'
import { type ReactNode, type RefObject, useEffect, useEffectEvent } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../IconButtonWithTooltip.tsx'
import css from './FileViewer.module.css'

/** Lies over the lower corner of what it makes larger and smaller. */
export function ZoomBar({ onZoom, children }: { onZoom: (direction: 1 | -1) => void; children?: ReactNode }) {
  const t = useT()
  return (
    <div className={css.zoom}>
      {children}
      <IconButtonWithTooltip icon={<ZoomOut size={18} />} tooltip={t('FILES.ZOOM_OUT')} onClick={() => onZoom(-1)} />
      <IconButtonWithTooltip icon={<ZoomIn size={18} />} tooltip={t('FILES.ZOOM_IN')} onClick={() => onZoom(1)} />
    </div>
  )
}

/** The wheel with the control key, which is also what two fingers on a touchpad send. */
export function useZoomWheel(
  box: RefObject<HTMLElement | null>,
  onZoom: (direction: 1 | -1, origin: [x: number, y: number]) => void,
) {
  const zoom = useEffectEvent(onZoom)
  useEffect(() => {
    const element = box.current!
    const turn = (event: WheelEvent) => {
      if (!event.ctrlKey) return
      // Else the browser makes the whole page larger.
      event.preventDefault()
      zoom(event.deltaY > 0 ? -1 : 1, [event.clientX, event.clientY])
    }
    element.addEventListener('wheel', turn, { passive: false })
    return () => element.removeEventListener('wheel', turn)
  }, [box])
}
