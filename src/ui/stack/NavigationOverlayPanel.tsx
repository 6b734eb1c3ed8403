import Modal from '@mui/material/Modal'
import {
  type ComponentProps,
  type ComponentType,
  Fragment,
  type KeyboardEvent,
  type MouseEventHandler,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useId,
} from 'react'
import { goneAtOnce, Layer, useOpening } from '../layers/layers.tsx'
import { MaskFullscreenContext } from './fullscreen.tsx'
import css from './NavigationOverlay.module.css'
import { SlidingView } from './SlidingView.tsx'
import { StackHeader } from './StackHeader.tsx'
import { useHistoryStack, useStackPlace, ViewIndexContext } from './StackProvider.tsx'

/** Forms that need less room than a record with all its fields. */
export const formWidths: Partial<Record<string, string>> = {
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
  classes?: { wrapper?: string; wrapperSmall?: string; paper?: string }
  /** The drawer has slid out. */
  onExited?: () => void
}

/** The drawer that shows the stack it stands in. */
export function NavigationOverlayPanel({ open, classes = {}, onExited, ...view }: PanelProps) {
  const { close } = useStackPlace()
  const { fullscreen } = use(MaskFullscreenContext)
  const paper = [css.paper, fullscreen && css.fullscreen, classes.wrapper, classes.wrapperSmall, classes.paper]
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
        // The page below has shortcuts of its own.
        onKeyDown={(event: KeyboardEvent) => event.stopPropagation()}
      >
        <SlidingPaper
          in={open}
          onExited={onExited}
          className={paper.filter(Boolean).join(' ')}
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
  /** The kit waits for the second, and adds the first. */
  onEnter?: () => void
  onExited?: () => void
}

/** Slides by the stylesheet alone. The kit's own has the browser measure the whole page before anything is seen. */
function SlidingPaper({ in: isOpen, onEnter: _, onExited, ...paper }: SlidingPaperProps) {
  const exited = useEffectEvent(() => onExited?.())
  useEffect(() => {
    if (isOpen) return
    const timer = setTimeout(exited, SLIDING)
    return () => clearTimeout(timer)
  }, [isOpen])
  return <div role="dialog" aria-modal data-open={isOpen ? '' : undefined} {...paper} />
}

/** In ms, as the stylesheet has it. */
const SLIDING = 250

interface BackdropProps {
  open: boolean
  onClick: MouseEventHandler
}

/** Fades by the stylesheet alone, too. */
const Backdrop = ({ open, onClick }: BackdropProps) => (
  <div aria-hidden className={css.backdrop} data-open={open ? '' : undefined} onClick={onClick} />
)

/** A step back leads from one address to the next; what has none goes as the layer that it is. */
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
  /** Of the element that holds the name of the view: it changes while a form is being loaded, the drawer does not. */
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
          <Decorator>{current?.view}</Decorator>
        </ViewIndexContext>
      </SlidingView>
    </>
  )
}
