import { LocalFullscreen } from './fullscreen.tsx'
import { NavigationOverlayPanel, type PanelProps } from './NavigationOverlayPanel.tsx'
import { StackProvider, type ViewStackItem } from './StackProvider.tsx'

interface Props extends PanelProps {
  close: () => void
  /** A constant or memoised value: another object resets the stack. */
  initialView?: ViewStackItem
}

/** A drawer on the right with a stack of views. */
export function NavigationOverlay({ close, initialView, ...panel }: Props) {
  return (
    <StackProvider initialView={initialView} onClose={close}>
      <LocalFullscreen>{initialView && <NavigationOverlayPanel {...panel} />}</LocalFullscreen>
    </StackProvider>
  )
}
