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
import { hasTouchScreen } from '../../lib/dom.ts'
import css from './Tooltip.module.css'

type Side = 'top' | 'bottom' | 'left' | 'right'

interface Props {
  /** An empty title shows no tooltip. */
  title?: ReactNode
  placement?: Side | `${Side}-start` | `${Side}-end`
  disableHoverListener?: boolean
  /**
   * Wraps a disabled control so that it has a tooltip. With `activeateOnClick`, it opens on a click instead of hover,
   * so that it also works on touch screens.
   */
  activateForDisabled?: boolean | { activeateOnClick: true }
  /** For table headers that move when they are clicked. */
  hideOnClickIfUnhoverd?: boolean
  hide?: boolean
  /**
   * One element that forwards its event handlers to the DOM. It needs its own accessible name, because the tooltip only
   * describes it.
   */
  children: ReactElement<HTMLAttributes<HTMLElement>>
}

const DISABLED = ':disabled, [aria-disabled="true"]'

/** Shared by all tooltips: there is only one pointer, so at most one of them is waiting. */
let waiting: ReturnType<typeof setTimeout> | undefined

/**
 * Shows a text beside an element on hover or focus. It is cheap enough for every table cell: the bubble only exists
 * while it is visible.
 */
export function Tooltip({
  title = '',
  placement = 'top',
  disableHoverListener,
  activateForDisabled = false,
  hideOnClickIfUnhoverd,
  hide,
  children,
}: Props) {
  const id = useId()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)

  const child = activateForDisabled ? <span className={css.wrapper}>{children}</span> : children
  if (hide || !title) {
    // Otherwise the next title would appear by itself.
    if (anchor) setAnchor(null)
    return child
  }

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
          // On touch screens, browsers also report an element that moves to the place of an old tap.
          if (!disableHoverListener && !onClickOnly && event.pointerType !== 'touch' && !hasTouchScreen())
            openAfter(event.currentTarget, 100)
        },
        onPointerLeave: (event: PointerEvent<HTMLElement>) => {
          own.onPointerLeave?.(event)
          // On touch screens the text stays readable after the finger has left.
          if (event.pointerType === 'touch' && anchor && !onClickOnly) waiting = setTimeout(close, 4000)
          else if (event.pointerType !== 'touch' || !onClickOnly) close()
        },
        onPointerDown: (event: PointerEvent<HTMLElement>) => {
          own.onPointerDown?.(event)
          if (event.pointerType !== 'touch' || onClickOnly) return
          const element = event.currentTarget
          clearTimeout(waiting)
          // A tap on a disabled control shows why it is disabled. Other controls react to the tap.
          if (element.matches(DISABLED) || element.querySelector(DISABLED)) setAnchor(element)
          else openAfter(element, 500)
        },
        // The user scrolls.
        onPointerCancel: (event: PointerEvent<HTMLElement>) => {
          own.onPointerCancel?.(event)
          close()
        },
        onFocus: (event: FocusEvent<HTMLElement>) => {
          own.onFocus?.(event)
          // On touch screens a closing form returns the focus to the button that opened it. That must not open a
          // tooltip.
          const isVisited = !onClickOnly && event.target.matches(':focus-visible:not(input, textarea)')
          if (isVisited && !hasTouchScreen()) setAnchor(event.currentTarget)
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
        <Bubble id={id} anchor={anchor} placement={placement} onAway={() => setAnchor(null)}>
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
  /**
   * Called when the user presses elsewhere or something else opens: on touch screens there is no event for leaving the
   * element.
   */
  onAway: () => void
  children: ReactNode
}

function Bubble({ id, anchor, placement, onAway, children }: BubbleProps) {
  const bubble = useRef<HTMLDivElement>(null)
  const leave = useEffectEvent(onAway)
  useEffect(() => {
    const press = ({ target }: Event) => !anchor.contains(target as Element) && leave()
    const stop = new AbortController()
    // A dialog that opens takes the focus.
    for (const away of ['pointerdown', 'focusin'])
      document.addEventListener(away, press, { capture: true, signal: stop.signal })
    return () => stop.abort()
  }, [anchor])
  // Not at every render: measuring forces a layout.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the size depends on the content
  useLayoutEffect(() => {
    place(bubble.current!, anchor.getBoundingClientRect(), placement.split('-')[0] as Side)
  }, [anchor, placement, children])
  return createPortal(
    <div id={id} role="tooltip" className={css.bubble} ref={bubble}>
      {children}
    </div>,
    document.body,
  )
}

const GAP = 8

/**
 * Places the bubble on the wanted side, or on the opposite one if there is not enough room. Keeps it inside the window.
 */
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
