import { Info } from 'lucide-react'
import type { ComponentProps, MouseEvent } from 'react'
import { hasTouchScreen } from '../../lib/dom.ts'
import css from './InfoHint.module.css'
import { Tooltip } from './Tooltip.tsx'

interface Props extends Pick<ComponentProps<typeof Tooltip>, 'placement'> {
  text: string
  size?: number
  className?: string
}

/** An "i" that shows a text on hover, and on touch screens with a tap. In a field, it does not open the keyboard. */
export const InfoHint = ({ text, size = 20, className = '', placement }: Props) => (
  <Tooltip title={text} placement={placement} activateForDisabled={hasTouchScreen() && { activeateOnClick: true }}>
    <Info size={size} className={`${css.hint} ${className}`} onMouseDown={stay} />
  </Tooltip>
)

const stay = (event: MouseEvent) => {
  event.preventDefault()
  event.stopPropagation()
}
