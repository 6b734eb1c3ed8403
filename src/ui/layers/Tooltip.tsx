import {
  cloneElement,
  type FocusEvent,
  type HTMLAttributes,
  type MouseEvent,
  type PointerEvent,
  type ReactElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import css from './Tooltip.module.css'

type Side = 'top' | 'bottom' | 'left' | 'right'

interface Props {
  /** Nothing is shown for an empty title. */
  title?: ReactNode
  placement?: Side | `${Side}-start` | `${Side}-end`
  classes?: { tooltip?: string }
  disableHoverListener?: boolean
  /** Wraps the control, so that it explains itself while it is disabled; on a click for touch screens. */
  activateForDisabled?: boolean | { activeateOnClick: true }
  /** For headers that move away when they are clicked. */
  hideOnClickIfUnhoverd?: boolean
  hide?: boolean
  /** One element that passes its event handlers on to the page. It brings its own name; the tooltip describes it. */
  children: ReactElement<HTMLAttributes<HTMLElement>>
}

/** There is one pointer, so at most one bubble is about to open or close. */
let waiting: ReturnType<typeof setTimeout> | undefined

/** Light enough to stand in every cell: the bubble exists only while it is seen. */
export function Tooltip({
  title = '',
  placement = 'top',
  classes,
  disableHoverListener,
  activateForDisabled = false,
  hideOnClickIfUnhoverd,
  hide,
  children,
}: Props) {
  const id = useId()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)

  const child = activateForDisabled ? <span className={css.wrapper}>{children}</span> : children
  if (hide || !title) return child

  const onClickOnly = typeof activateForDisabled === 'object'
  const own = child.props
  const openAfter = (element: HTMLElement, delay: number) => {
    clearTimeout(waiting)
    waiting = setTimeout(() => element.isConnected && setAnchor(element), delay)
  }
  const close = () => {
    clearTimeout(waiting)
    setAnchor(null)
  }
  return (
    <>
      {cloneElement(child, {
        'aria-describedby': anchor ? id : own['aria-describedby'],
        onPointerEnter: (event: PointerEvent<HTMLElement>) => {
          own.onPointerEnter?.(event)
          if (!disableHoverListener && !onClickOnly && event.pointerType !== 'touch')
            openAfter(event.currentTarget, 100)
        },
        onPointerLeave: (event: PointerEvent<HTMLElement>) => {
          own.onPointerLeave?.(event)
          // A finger that has let go leaves the text readable for a moment.
          if (event.pointerType === 'touch' && anchor && !onClickOnly) waiting = setTimeout(close, 1500)
          else if (event.pointerType !== 'touch' || !onClickOnly) close()
        },
        onPointerDown: (event: PointerEvent<HTMLElement>) => {
          own.onPointerDown?.(event)
          if (event.pointerType === 'touch' && !onClickOnly) openAfter(event.currentTarget, 500)
        },
        onFocus: (event: FocusEvent<HTMLElement>) => {
          own.onFocus?.(event)
          // Where one types with a finger, a form that closes gives the focus back to what had opened it.
          const isVisited = !onClickOnly && event.target.matches(':focus-visible:not(input, textarea)')
          if (isVisited && !matchMedia('(pointer: coarse)').matches) setAnchor(event.currentTarget)
        },
        onBlur: (event: FocusEvent<HTMLElement>) => {
          own.onBlur?.(event)
          close()
        },
        onClick: (event: MouseEvent<HTMLElement>) => {
          own.onClick?.(event)
          const element = event.currentTarget
          if (onClickOnly && !disableHoverListener) setAnchor(anchor ? null : element)
          if (hideOnClickIfUnhoverd) waiting = setTimeout(() => element.matches(':hover') || close(), 100)
        },
      })}
      {anchor?.isConnected && (
        <Bubble
          id={id}
          anchor={anchor}
          placement={placement}
          className={classes?.tooltip}
          onAway={() => setAnchor(null)}
        >
          {title}
        </Bubble>
      )}
    </>
  )
}

interface BubbleProps {
  id: string
  anchor: HTMLElement
  placement: string
  className?: string
  /** Somebody has pressed elsewhere: a finger never leaves by itself. */
  onAway: () => void
  children: ReactNode
}

function Bubble({ id, anchor, placement, className, onAway, children }: BubbleProps) {
  const bubble = useRef<HTMLDivElement>(null)
  const leave = useEffectEvent(onAway)
  useEffect(() => {
    const press = ({ target }: Event) => !anchor.contains(target as Element) && leave()
    document.addEventListener('pointerdown', press, true)
    return () => document.removeEventListener('pointerdown', press, true)
  }, [anchor])
  // Not with every drawing: measuring makes the browser lay out the page at once.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another size
  useLayoutEffect(() => {
    place(bubble.current!, anchor.getBoundingClientRect(), placement.split('-')[0] as Side)
  }, [anchor, placement, children])
  return createPortal(
    <div id={id} role="tooltip" className={`${css.bubble} ${className ?? ''}`} ref={bubble}>
      {children}
    </div>,
    document.body,
  )
}

const GAP = 8

/** Beside the anchor on the wanted side, or on the opposite one where there is no room; never beyond the window. */
function place(bubble: HTMLElement, anchor: DOMRect, wanted: Side) {
  const { offsetWidth: width, offsetHeight: height } = bubble
  const room = {
    top: anchor.top - height - GAP,
    bottom: innerHeight - anchor.bottom - height - GAP,
    left: anchor.left - width - GAP,
    right: innerWidth - anchor.right - width - GAP,
  }
  const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const
  const side = room[wanted] < 0 && room[opposite[wanted]] >= 0 ? opposite[wanted] : wanted
  const within = (start: number, size: number, window: number) => Math.max(4, Math.min(start, window - size - 4))
  const upright = side === 'top' || side === 'bottom'
  const middle = upright ? anchor.left + anchor.width / 2 : anchor.top + anchor.height / 2
  const along = upright
    ? within(middle - width / 2, width, innerWidth)
    : within(middle - height / 2, height, innerHeight)
  const across = {
    top: anchor.top - height - GAP,
    bottom: anchor.bottom + GAP,
    left: anchor.left - width - GAP,
    right: anchor.right + GAP,
  }[side]
  bubble.dataset.side = side
  bubble.style.setProperty('--arrow', `${middle - along}px`)
  bubble.style.left = `${upright ? along : across}px`
  bubble.style.top = `${upright ? across : along}px`
}
