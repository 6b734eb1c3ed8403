import type { PopoverOrigin, PopoverProps } from '@mui/material/Popover'
import { Popover } from '../layers/Popover.tsx'
import { StackHeader } from './StackHeader.tsx'
import { StackProvider, useHistoryStack, type ViewStackItem } from './StackProvider.tsx'

interface Props {
  open: boolean
  onClose: () => void
  /** A constant or memoised value: another object resets the stack. */
  initialView?: ViewStackItem
  anchorEl: HTMLElement | null
  anchorOrigin?: PopoverOrigin
  /** Keeps the popover in its place although the element moves. */
  anchorPosition?: PopoverProps['anchorPosition']
  transformOrigin?: PopoverOrigin
}

/** The same stack of views in a popover at an element. */
export function NavigationPopover({ initialView, ...popover }: Props) {
  return (
    <StackProvider initialView={initialView} onClose={popover.onClose}>
      <StackPopover {...popover} />
    </StackProvider>
  )
}

const TOP_RIGHT: PopoverOrigin = { vertical: 'top', horizontal: 'right' }

function StackPopover({
  open,
  onClose,
  anchorEl,
  anchorOrigin = TOP_RIGHT,
  anchorPosition,
  transformOrigin = TOP_RIGHT,
}: Omit<Props, 'initialView'>) {
  const { stack, current, currentStackIndex, goBack, close } = useHistoryStack()
  return (
    <Popover
      id={current?.title ?? 'no-view'}
      open={open}
      onClose={() => void close()}
      anchorEl={anchorEl}
      anchorOrigin={anchorOrigin}
      anchorReference={anchorPosition ? 'anchorPosition' : 'anchorEl'}
      anchorPosition={anchorPosition}
      transformOrigin={transformOrigin}
      disableScrollLock
    >
      <StackHeader
        hideBreadcrumbs
        stack={stack}
        current={current}
        currentIndex={currentStackIndex}
        goBack={(index) => void goBack(index)}
        close={onClose}
      />
      {current?.view}
    </Popover>
  )
}
