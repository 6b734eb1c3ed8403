import type { PopoverActions } from '@mui/material/Popover'
import {
  cloneElement,
  createContext,
  type ReactElement,
  type ReactNode,
  type Ref,
  type RefCallback,
  type RefObject,
  useImperativeHandle,
  useState,
} from 'react'
import { useIsScreenFrom } from '../lib/dom.ts'
import { BareDialog } from '../ui/layers/Dialog.tsx'
import { Popover } from '../ui/layers/Popover.tsx'
import css from './PickerPopover.module.css'
import { TypedTextProvider } from './typedText.tsx'

export interface PickerPopoverHandle {
  open: () => void
  close: () => void
}

/** Closes the picker around, for what stands in its footer. */
export const ClosePickerContext = createContext(() => {})

/** What the popover needs to know of the picker that it shows. */
interface PickerElementProps {
  // biome-ignore lint/suspicious/noExplicitAny: each picker gives what it picks
  onChange?: (...choice: any[]) => void
  multiple?: boolean
  onResize?: () => void
  onClose?: () => void
  fullscreen?: boolean
}

interface Trigger {
  // Takes whichever element the trigger is.
  ref: RefCallback<HTMLElement>
  onClick: () => void
}

interface Props {
  picker: ReactElement<PickerElementProps>
  /** What opens the picker: an element that takes `ref` and `onClick`, or a function that places them. */
  children: ReactElement | ((trigger: Trigger) => ReactElement)
  /** What the popover lies over, when it is not the trigger. */
  anchorEl?: HTMLElement | RefObject<HTMLElement | null> | null
  /** "content": as wide as the picker needs. Without it as wide as the anchor. */
  width?: 'content' | (string & {}) | number
  /** Under the picker. */
  footer?: ReactNode
  /** Closes after a choice; by default where only one can be made. */
  autoclose?: boolean
  disabled?: boolean
  /** The choice opens something that takes the focus itself. */
  handsFocusOn?: boolean
  onOpen?: () => void
  onClose?: () => void
  ref?: Ref<PickerPopoverHandle>
}

/** Opens a picker over the field that it fills; on small screens it takes the whole screen. */
export function PickerPopover({
  picker,
  children,
  anchorEl,
  width,
  footer,
  autoclose = !picker.props.multiple,
  disabled,
  handsFocusOn = false,
  onOpen,
  onClose,
  ref,
}: Props) {
  const [trigger] = useState(keepElement)
  const [popover, setPopover] = useState<PopoverActions | null>(null)
  const [opened, setOpened] = useState<{ anchor: HTMLElement | null; fullscreen: boolean }>()
  const isPhone = !useIsScreenFrom('sm')
  const fullscreen = !!opened?.fullscreen

  const open = () => {
    const anchor = anchorEl && 'current' in anchorEl ? anchorEl.current : anchorEl
    setOpened({ anchor: anchor ?? trigger.get(), fullscreen: isPhone })
    onOpen?.()
  }
  const close = () => {
    setOpened(undefined)
    onClose?.()
  }
  useImperativeHandle(ref, () => ({ open, close }))

  const target: Trigger = {
    ref: trigger.keep,
    onClick: () => {
      if (!disabled) open()
    },
  }
  const shown = cloneElement(picker, {
    onChange: (...choice: unknown[]) => {
      picker.props.onChange?.(...choice)
      if (autoclose) close()
    },
    onResize: () => popover?.updatePosition(),
    ...(fullscreen && { onClose: close, fullscreen }),
  })
  const content = (
    <ClosePickerContext value={close}>
      <TypedTextProvider>
        {shown}
        {footer}
      </TypedTextProvider>
    </ClosePickerContext>
  )
  return (
    <>
      {typeof children === 'function' ? children(target) : cloneElement(children, target as object)}
      {opened &&
        (fullscreen ? (
          <BareDialog
            fullScreen
            open
            {...nameOf(trigger.get() ?? opened.anchor)}
            onClose={close}
            slotProps={{ paper: { className: css.screen } }}
          >
            {content}
          </BareDialog>
        ) : (
          <Popover
            open
            anchorEl={opened.anchor}
            action={setPopover}
            onClose={close}
            disableRestoreFocus={handsFocusOn}
            transitionDuration={0}
            slotProps={{
              paper: {
                className: css.paper,
                style: { width: width === 'content' ? undefined : (width ?? opened.anchor?.offsetWidth) },
              },
            }}
          >
            {content}
          </Popover>
        ))}
    </>
  )
}

/** A picker that covers the screen is called like the field or button that has opened it. */
function nameOf(trigger: HTMLElement | null) {
  const button = trigger?.querySelector('button') ?? trigger
  return {
    'aria-labelledby': button?.getAttribute('aria-labelledby') ?? undefined,
    'aria-label': button?.getAttribute('aria-label') ?? button?.textContent ?? undefined,
  }
}

/** Nothing is drawn from the trigger, so nothing is drawn again when it is there: a form has many pickers. */
function keepElement() {
  let element: HTMLElement | null = null
  return {
    get: () => element,
    keep: (next: HTMLElement | null) => {
      element = next
    },
  }
}
