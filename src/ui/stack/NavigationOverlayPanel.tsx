import Drawer from '@mui/material/Drawer'
import { type ComponentType, Fragment, type KeyboardEvent, type ReactNode, use } from 'react'
import { goneAtOnce, Layer, useOpening } from '../layers.tsx'
import { MaskFullscreenContext } from './fullscreen.tsx'
import css from './NavigationOverlay.module.css'
import { SlidingView } from './SlidingView.tsx'
import { StackHeader } from './StackHeader.tsx'
import { useHistoryStack, ViewIndexContext } from './StackProvider.tsx'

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
export function NavigationOverlayPanel({
  open,
  withBreadcrumbs,
  heading,
  decorator: Decorator = Fragment,
  classes = {},
  onExited,
}: PanelProps) {
  const { stack, current, currentStackIndex, direction, goBack, close } = useHistoryStack()
  const { fullscreen } = use(MaskFullscreenContext)
  const paper = [css.paper, fullscreen && css.fullscreen, classes.wrapper, classes.wrapperSmall, classes.paper]
  // A step back leads from one address to the next; what has none goes as the layer that it is.
  const opening = useOpening(open)
  const hasAddress = !!stack[0]?.route
  return (
    <>
      {open && !hasAddress && <Layer leave={() => void close()} />}
      {open && currentStackIndex > 0 && <Layer leave={(withPage) => void goBack(withPage ? 0 : undefined)} />}
      <Drawer
        key={opening}
        anchor="right"
        open={open}
        {...goneAtOnce(open)}
        onClose={() => void close()}
        transitionDuration={250}
        // The page below has shortcuts of its own.
        onKeyDown={(event: KeyboardEvent) => event.stopPropagation()}
        slotProps={{
          paper: {
            className: paper.filter(Boolean).join(' '),
            'aria-label': current?.title || current?.breadcrumbTitle,
          },
          transition: { onExited },
        }}
      >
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
      </Drawer>
    </>
  )
}
