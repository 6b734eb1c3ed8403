import Modal from '@mui/material/Modal'
import {
  type ComponentProps,
  type ComponentType,
  Fragment,
  type KeyboardEvent,
  type MouseEvent,
  type MouseEventHandler,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useId,
} from 'react'
import { tabStops } from '../../lib/dom.ts'
import { CrashBoundary } from '../crash/CrashBoundary.tsx'
import { goneAtOnce, Layer, useOpening } from '../layers/layers.tsx'
import { MaskFullscreenContext } from './fullscreen.tsx'
import css from './NavigationOverlay.module.css'
import { SlidingView } from './SlidingView.tsx'
import { StackHeader } from './StackHeader.tsx'
import { useHistoryStack, useStackPlace, ViewIndexContext } from './StackProvider.tsx'

/** Forms that need less width than a record's form. */
export const maskWidths: Partial<Record<string, string>> = {
  vacationRequest: css.small,
  timeTracking: css.medium,
  timeTrackingOverviewItem: css.medium,
}

export interface PanelProps {
  open: boolean
  withBreadcrumbs?: boolean
  heading?: 'h3' | 'h4'
  /** Wraps the current view. */
  decorator?: ComponentType<{ children: ReactNode }>
  className?: string
  /** Called after the drawer has slid out. */
  onExited?: () => void
}

/** The drawer that shows the surrounding stack. */
export function NavigationOverlayPanel({ open, className = '', onExited, ...view }: PanelProps) {
  const { close } = useStackPlace()
  const { fullscreen } = use(MaskFullscreenContext)
  const opening = useOpening(open)
  const nameId = useId()
  return (
    <>
      {open && <StackLayers />}
      <Modal
        key={opening}
        open={open}
        {...goneAtOnce(open)}
        onClose={() => void close()}
        slots={{ backdrop: Backdrop }}
        // Keys must not trigger the shortcuts of the page below.
        onKeyDown={(event: KeyboardEvent) => event.stopPropagation()}
      >
        <SlidingPaper
          in={open}
          onExited={onExited}
          className={`${css.paper} ${fullscreen ? css.fullscreen : ''} ${className}`}
          aria-labelledby={nameId}
        >
          <CurrentView {...view} nameId={nameId} />
        </SlidingPaper>
      </Modal>
    </>
  )
}

interface SlidingPaperProps extends ComponentProps<'div'> {
  in: boolean
  /** The kit passes `onEnter` and waits for `onExited`. */
  onEnter?: () => void
  onExited?: () => void
}

/** Slides with a CSS transition only. The kit's own transition forces a layout of the whole page first. */
function SlidingPaper({ in: isOpen, onEnter: _, onExited, ...paper }: SlidingPaperProps) {
  const exited = useEffectEvent(() => onExited?.())
  useEffect(() => {
    if (isOpen) return
    const timer = setTimeout(exited, SLIDING)
    return () => clearTimeout(timer)
  }, [isOpen])
  return <div role="dialog" aria-modal data-open={isOpen ? '' : undefined} onKeyDown={goToEnd} {...paper} />
}

/**
 * Shift+Tab goes from the first control to the last one. The kit would choose one on a hidden tab, which cannot take the
 * focus.
 */
function goToEnd(event: KeyboardEvent<HTMLElement>) {
  const { key, shiftKey, target, currentTarget: paper } = event
  if (key !== 'Tab' || !shiftKey) return
  const stops = tabStops(paper)
  if (target !== paper && target !== stops[0]) return
  event.preventDefault()
  stops.at(-1)?.focus()
}

/** In ms, the same as in the style sheet. */
const SLIDING = 250

interface BackdropProps {
  open: boolean
  onClick: MouseEventHandler
}

/**
 * Fades with a CSS transition only, for as long as the drawer slides in. Until then, a click is meant for the drawer: it
 * neither closes it nor takes the focus from its field.
 */
const Backdrop = ({ open, onClick }: BackdropProps) => (
  <div
    aria-hidden
    className={css.backdrop}
    data-open={open ? '' : undefined}
    onMouseDown={(event) => isFading(event) && event.preventDefault()}
    onClick={(event) => isFading(event) || onClick(event)}
  />
)
const isFading = ({ currentTarget }: MouseEvent) => currentTarget.getAnimations().length > 0

/**
 * Views with an address are separate history entries. Views without one are layers, so that the browser's Back closes
 * them, too.
 */
function StackLayers() {
  const { stack, currentStackIndex, goBack, close } = useHistoryStack()
  const hasAddress = !!stack[0]?.route
  return (
    <>
      {!hasAddress && <Layer leave={() => void close()} />}
      {currentStackIndex > 0 && <Layer leave={(withPage) => void goBack(withPage ? 0 : undefined)} />}
    </>
  )
}

interface CurrentViewProps extends Pick<PanelProps, 'withBreadcrumbs' | 'heading' | 'decorator'> {
  /**
   * The id of the element with the view's name. The name changes while a form loads; the drawer must not be redrawn for
   * it.
   */
  nameId: string
}

function CurrentView({ withBreadcrumbs, heading, decorator: Decorator = Fragment, nameId }: CurrentViewProps) {
  const { stack, current, currentStackIndex, direction, goBack, close } = useHistoryStack()
  return (
    <>
      <span id={nameId} hidden>
        {current?.title || current?.breadcrumbTitle}
      </span>
      {withBreadcrumbs && current?.title && (
        <div className={css.head}>
          <StackHeader
            stack={stack}
            current={current}
            currentIndex={currentStackIndex}
            goBack={(index) => void goBack(index)}
            close={() => void close()}
            heading={heading}
          />
        </div>
      )}
      <SlidingView index={currentStackIndex} direction={direction}>
        <ViewIndexContext value={currentStackIndex}>
          <CrashBoundary onClose={() => void close()}>
            <Decorator>{current?.view}</Decorator>
          </CrashBoundary>
        </ViewIndexContext>
      </SlidingView>
    </>
  )
}
