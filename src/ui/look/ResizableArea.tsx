import { type ComponentProps, type CSSProperties, type PointerEvent, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { clamp } from '../../lib/numbers.ts'
import css from './ResizableArea.module.css'

type Edge = 'top' | 'left' | 'right'
type Size = { width: number } | { height: number }

interface Props extends Omit<ComponentProps<'div'>, 'onResize'> {
  /** The caller controls the size: it receives the new one when the user releases the handle, and passes it back. */
  size?: CSSProperties
  onResize?: (size: { width?: number; height?: number }) => void
  handles: Edge | Edge[]
  direction?: 'vertical' | 'horizontal'
  minWidth?: CSSProperties['minWidth']
  maxWidth?: CSSProperties['maxWidth']
  minHeight?: CSSProperties['minHeight']
  maxHeight?: CSSProperties['maxHeight']
}

/** An area with an edge that the user can move with the mouse or the arrow keys. */
export function ResizableArea({
  size,
  onResize,
  handles,
  direction = 'horizontal',
  minWidth,
  maxWidth,
  minHeight,
  maxHeight,
  style,
  className = '',
  children,
  ...box
}: Props) {
  const t = useT()
  const area = useRef<HTMLDivElement>(null)
  const [live, setLive] = useState<Size>()
  const drag = useRef<{ from: number; size: number }>(null)
  const side = direction === 'vertical' ? 'height' : 'width'

  const measure = () => Number.parseFloat(getComputedStyle(area.current as Element)[side])
  const limited = (wanted: number) => {
    const { minWidth, maxWidth, minHeight, maxHeight } = getComputedStyle(area.current as Element)
    const [min, max] = side === 'width' ? [minWidth, maxWidth] : [minHeight, maxHeight]
    const inPixels = (limit: string, otherwise: number) => (limit.endsWith('px') ? Number.parseFloat(limit) : otherwise)
    return clamp(wanted, inPixels(min, 0), inPixels(max, Number.POSITIVE_INFINITY))
  }
  const as = (pixels: number) => ({ [side]: pixels }) as Size
  const position = (event: PointerEvent) => (side === 'width' ? event.clientX : event.clientY)
  const grows = (edge: Edge) => (edge === 'right' ? 1 : -1)

  return (
    <div
      {...box}
      ref={area}
      className={`${css.area} ${className}`}
      style={{ ...style, minWidth, maxWidth, minHeight, maxHeight, ...size, ...live }}
    >
      {children}
      {[handles].flat().map((edge) => (
        // biome-ignore lint/a11y/useSemanticElements: an `hr` cannot be moved
        <div
          key={edge}
          role="separator"
          tabIndex={0}
          aria-orientation={edge === 'top' ? 'horizontal' : 'vertical'}
          aria-label={t('COMMON.RESIZE')}
          aria-valuenow={Number.parseFloat(String({ ...size, ...live }[side])) || 0}
          className={`${css.handle} ${css[edge]}`}
          data-dragging={live ? '' : undefined}
          onPointerDown={(event) => {
            if (drag.current || event.button) return
            event.currentTarget.setPointerCapture(event.pointerId)
            drag.current = { from: position(event), size: measure() }
            setLive(as(drag.current.size))
          }}
          onPointerMove={(event) => {
            if (!drag.current) return
            const moved = position(event) - drag.current.from
            setLive(as(limited(drag.current.size + moved * grows(edge))))
          }}
          onLostPointerCapture={() => {
            if (!drag.current) return
            drag.current = null
            onResize?.(as(measure()))
            setLive(undefined)
          }}
          onKeyDown={(event) => {
            const steps = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -1, ArrowDown: 1 }
            const step = steps[event.key as keyof typeof steps]
            if (!step) return
            event.preventDefault()
            onResize?.(as(limited(measure() + step * 16 * grows(edge))))
          }}
        />
      ))}
    </div>
  )
}
