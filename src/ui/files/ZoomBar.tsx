import { ZoomIn, ZoomOut } from 'lucide-react'
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import css from './FileViewer.module.css'

/** The zoom buttons in the lower corner of a file. */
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
