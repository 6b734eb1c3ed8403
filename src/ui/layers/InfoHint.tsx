import { Info } from 'lucide-react'
import { hasTouchScreen } from '../../lib/dom.ts'
import { Tooltip } from './Tooltip.tsx'

/** An "i" that shows a text on hover, and on touch screens with a tap. */
export const InfoHint = ({ text, size = 20, className }: { text: string; size?: number; className?: string }) => (
  <Tooltip title={text} activateForDisabled={hasTouchScreen() && { activeateOnClick: true }}>
    <Info size={size} className={className} />
  </Tooltip>
)
