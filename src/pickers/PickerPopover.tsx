import type { PopoverActions } from '@mui/material/Popover'
import {
  cloneElement,
  createContext,
  createRef,
  type KeyboardEvent,
  type ReactElement,
  type ReactNode,
  type Ref,
  type RefObject,
  use,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { notify } from '../core/notify.ts'
import type { AnyRecord } from '../data/request.ts'
import { t } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { isCtrlEnter } from '../lib/keys.ts'
import { type EntryField, useOpenEntry } from '../ui/fields/openEntry.ts'
import { FieldSearchContext, type OpenSearch } from '../ui/fields/openSearch.ts'
import { BareDialog } from '../ui/layers/Dialog.tsx'
import { Popover } from '../ui/layers/Popover.tsx'
import css from './PickerPopover.module.css'
import { getPickerItemKey } from './picker.ts'
import { TypedTextProvider } from './typedText.tsx'

export interface PickerPopoverHandle {
  open: () => void
  close: () => void
}

/**
 * Closes the surrounding picker, for buttons in its footer. With `keepsSearch`, a search that has found nothing stays in
 * the field until there is a choice.
 */
export const ClosePickerContext = createContext((_options?: { keepsSearch?: boolean }) => {})

/** The label of the field. Only set if the picker covers the field and has to show the label itself. */
export const PickerLabelContext = createContext<string | undefined>(undefined)

/** What a picker reports when the user goes on to another field. */
interface ConfirmedSearch {
  /** The answer is not there yet. The field shows the text, and the picker is hidden until it makes the choice. */
  confirm: (text: string) => void
  /** There is nothing to choose. The picker closes, and the field shows the text and the reason. */
  fail: (text: string, mistake: string) => void
  isHidden: boolean
  take?: Ref<TakeTyped>
}

export const ConfirmedSearchContext = createContext<ConfirmedSearch | undefined>(undefined)

/** How the user closes a picker: "elsewhere" with Ctrl+Enter or a click, "back" also with its own button. */
type Leaving = 'escape' | 'back' | 'elsewhere'
type TakeTyped = (how: Leaving) => boolean

/** Lets a picker take the typed text when the user closes it. `take` returns whether there was something to take. */
export function useTakeTyped(take: TakeTyped) {
  useImperativeHandle(use(ConfirmedSearchContext)?.take, () => take)
}

/** The props of the picker that the popover reads or sets. */
interface PickerElementProps {
  // biome-ignore lint/suspicious/noExplicitAny: each picker has its own type of choice
  onChange?: (...choice: any[]) => void
  value?: unknown
  multiple?: boolean
  onResize?: () => void
  onClose?: () => void
  fullscreen?: boolean
}

interface Trigger {
  /** Fits any type of element. */
  ref: Ref<never>
  onClick: () => void
}

interface Props {
  picker: ReactElement<PickerElementProps>
  /** The trigger: an element that accepts `ref` and `onClick`, or a function that receives both. */
  children: ReactElement | ((trigger: Trigger) => ReactElement)
  /** The element that the popover covers; by default the trigger. */
  anchorEl?: HTMLElement | RefObject<HTMLElement | null> | null
  /** "content" uses the width of the picker; by default it is that of the anchor. */
  width?: 'content' | (string & {}) | number
  /** Shown below the picker. */
  footer?: ReactNode
  /** Closes the popover after a choice; by default unless `multiple` is set. */
  autoclose?: boolean
  disabled?: boolean
  /** The choice adds something, so a click elsewhere cancels a typed search. In fields it takes the typed choice. */
  isAction?: boolean
  onOpen?: () => void
  onClose?: () => void
  ref?: Ref<PickerPopoverHandle>
}

interface Opened {
  trigger: HTMLElement | null
  anchor: HTMLElement | null
  fullscreen: boolean
  /** Counts the openings: each has its own picker. */
  time: number
}

/** Opens a picker over its field. On small screens it fills the screen. */
export function PickerPopover({
  picker,
  children,
  anchorEl,
  width,
  footer,
  autoclose = !picker.props.multiple,
  disabled,
  isAction = false,
  onOpen,
  onClose,
  ref,
}: Props) {
  // `useRef` is not allowed here, because `cloneElement` receives functions that read these refs.
  const [trigger] = useState(createRef<HTMLElement>)
  const [take] = useState(createRef<TakeTyped>)
  const [field] = useState(createRef<EntryField>)
  const [popover, setPopover] = useState<PopoverActions | null>(null)
  const [opened, setOpened] = useState<Opened>()
  const [search, setSearch] = useState<OpenSearch & { field: EntryField | null }>()
  const isComing = !!search && !search.mistake
  useOpenEntry(search?.field ?? {}, search?.text, { mistake: search?.mistake, isComing })
  const isPhone = !useIsScreenFrom('sm')
  const fullscreen = !!opened?.fullscreen

  const open = () => {
    const anchor = anchorEl && 'current' in anchorEl ? anchorEl.current : anchorEl
    // The new picker starts with the text, but does not wait for its answer.
    if (isComing) setSearch({ ...search, mistake: t('ERROR.INVALID_VALUE') })
    setOpened({
      trigger: trigger.current,
      anchor: anchor ?? trigger.current,
      fullscreen: isPhone,
      time: (opened?.time ?? 0) + 1,
    })
    onOpen?.()
  }
  // Called after the render, so that `onClose` can read a choice that was made in the same event.
  const isOpened = !!opened
  const tellClosed = useEffectEvent(() => onClose?.())
  useEffect(() => (isOpened ? () => tellClosed() : undefined), [isOpened])
  const close = ({ keepsSearch = false } = {}) => {
    setOpened(undefined)
    if (!keepsSearch) setSearch(undefined)
  }
  useImperativeHandle(ref, () => ({ open, close }))
  const show = (text: string, mistake?: string) =>
    setSearch({ text, mistake, isAdded: !autoclose, field: field.current })
  const confirmedSearch: ConfirmedSearch = {
    confirm: show,
    fail: (text, mistake) => {
      close()
      if (field.current) show(text, mistake)
      else notify({ text: `${text}: ${mistake}`, variant: 'error' })
    },
    isHidden: isComing,
    take,
  }
  // The form can fill in another value, such as the main contact of a company. It replaces a search that has found nothing.
  const key = getPickerItemKey(picker.props.value as AnyRecord)
  const [shownKey, setShownKey] = useState(key)
  if (shownKey !== key) {
    setShownKey(key)
    if (search?.mistake) setSearch(undefined)
  }

  const leave = (how: Leaving) => {
    if (!take.current?.(how)) close({ keepsSearch: true })
  }
  const onClosed = (_: unknown, reason: string) => {
    if (reason === 'escapeKeyDown') leave('escape')
    else leave(reason === 'backdropClick' && !isAction ? 'elsewhere' : 'back')
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const { currentTarget: paper, target } = event
    // React events also arrive from popovers that the picker has opened.
    const isInside = paper.contains(target as Node)
    if (isCtrlEnter(event) && isInside && !event.defaultPrevented) {
      event.preventDefault()
      flushSync(() => leave('elsewhere'))
      // The typed choice is taken, and the keys save the form.
      const keys = { key: 'Enter', ctrlKey: true, bubbles: true }
      setTimeout(() => trigger.current?.dispatchEvent(new KeyboardEvent('keydown', keys)))
    }
  }

  const target: Trigger = {
    ref: trigger as Trigger['ref'],
    onClick: () => {
      if (!disabled) open()
    },
  }
  const shown = cloneElement(picker, {
    onChange: (...choice: unknown[]) => {
      picker.props.onChange?.(...choice)
      setSearch(undefined)
      if (autoclose) setOpened(undefined)
    },
    onResize: () => popover?.updatePosition(),
    ...(fullscreen && { onClose: () => leave('back'), fullscreen }),
  })
  const content = (
    <ClosePickerContext value={close}>
      <ConfirmedSearchContext value={confirmedSearch}>
        <TypedTextProvider key={opened?.time} initial={search?.text} isConfirmed={isComing}>
          {shown}
          {footer}
        </TypedTextProvider>
      </ConfirmedSearchContext>
    </ClosePickerContext>
  )
  const visibility = { open: !isComing, keepMounted: true }
  return (
    <>
      <FieldSearchContext value={{ search, end: close, field }}>
        {typeof children === 'function' ? children(target) : cloneElement(children, target as object)}
      </FieldSearchContext>
      {opened &&
        (fullscreen ? (
          <BareDialog
            fullScreen
            {...visibility}
            {...nameOf(opened.trigger ?? opened.anchor)}
            onClose={onClosed}
            slotProps={{ paper: { className: css.screen, onKeyDown } }}
          >
            <PickerLabelContext value={labelOf(opened.trigger)}>{content}</PickerLabelContext>
          </BareDialog>
        ) : (
          <Popover
            {...visibility}
            anchorEl={opened.anchor}
            action={setPopover}
            onClose={onClosed}
            transitionDuration={0}
            slotProps={{
              paper: {
                className: css.paper,
                onKeyDown,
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

/** A fullscreen picker has the accessible name of its trigger. */
function nameOf(trigger: HTMLElement | null) {
  const button = trigger?.querySelector('button') ?? trigger
  return {
    'aria-labelledby': button?.getAttribute('aria-labelledby') ?? undefined,
    'aria-label': button?.getAttribute('aria-label') ?? button?.textContent ?? undefined,
  }
}

/** The label of a field, without the number and the mark that follow it, or the name of a button. */
function labelOf(trigger: HTMLElement | null) {
  const button = trigger?.querySelector('button') ?? trigger
  const [id] = button?.getAttribute('aria-labelledby')?.split(' ') ?? []
  const text = id ? document.getElementById(id)?.firstChild?.textContent : button?.getAttribute('aria-label')
  return text ?? undefined
}
