import type { ReactNode } from 'react'
import { LocalFullscreen } from './fullscreen.tsx'
import { NavigationOverlayPanel, type PanelProps } from './NavigationOverlayPanel.tsx'
import { StackProvider, type ViewStackItem } from './StackProvider.tsx'

interface Props extends PanelProps {
  close: () => void
  /** A constant or memoised: another object starts the stack afresh. */
  initialView?: ViewStackItem
  /** Drawn inside the same stack, beside the drawer. */
  children?: ReactNode
}

/** A drawer over the page, from the right, with a stack of views in it. */
export function NavigationOverlay({ close, initialView, children, ...panel }: Props) {
  return (
    <StackProvider initialView={initialView} onClose={close}>
      <LocalFullscreen>
        {initialView && <NavigationOverlayPanel {...panel} />}
        {children}
      </LocalFullscreen>
    </StackProvider>
  )
}
