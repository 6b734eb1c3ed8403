import type { PopoverActions } from '@mui/material/Popover'
import {
  cloneElement,
  createContext,
  type KeyboardEvent,
  type ReactElement,
  type ReactNode,
  type Ref,
  type RefCallback,
  type RefObject,
  use,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { notify } from '../core/notify.ts'
import type { AnyRecord } from '../data/request.ts'
import { t } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { isCtrlEnter } from '../lib/keys.ts'
import { useOpenEntry } from '../ui/fields/openEntry.ts'
import { type OpenSearch, OpenSearchContext, OpenSearchGuard, type ShowOpenSearch } from '../ui/fields/openSearch.tsx'
import { BareDialog } from '../ui/layers/Dialog.tsx'
import { Popover } from '../ui/layers/Popover.tsx'
import { delaySaveFor, NOTHING_FOUND } from './lookUps.ts'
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

interface ConfirmedSearch {
  /**
   * Hides the picker before its list has been loaded, so that the next keys belong to the page, and shows the typed
   * text in its field. The item is chosen when the list arrives.
   */
  confirm: (text: string) => void
  /** Receives the function that takes the typed text when the user closes the picker. */
  keepTake?: RefCallback<TakeTyped>
  /** Closes the picker without a choice and says why. */
  fail: (text: string, mistake: string) => void
  /** Closes the picker when Tab has nothing to choose. The browser then moves on from the field. */
  goOn?: () => void
  /** Whether the picker is hidden until a choice arrives. */
  isHidden: boolean
}

export const ConfirmedSearchContext = createContext<ConfirmedSearch | undefined>(undefined)

/** How the user closes a picker: "elsewhere" with Ctrl+Enter or a click, "back" also with its own button. */
type Leaving = 'escape' | 'back' | 'elsewhere'
type TakeTyped = (how: Leaving) => boolean

/** Lets a picker take the typed text when the user closes it. `take` returns whether there was something to take. */
export function useTakeTyped(take: TakeTyped) {
  useImperativeHandle<TakeTyped | null, TakeTyped | null>(use(ConfirmedSearchContext)?.keepTake, () => take)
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
  // Accepts any type of element.
  ref: RefCallback<HTMLElement>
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
  anchor: HTMLElement | null
  fullscreen: boolean
  /** The search with which the picker opens. */
  search?: string
  /** Counts the openings: each has its own picker. */
  time: number
  /** The confirmed text while its answer is loading. The picker is hidden. */
  coming?: string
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
  const [trigger] = useState(keepWithoutRender<HTMLElement>)
  const [take] = useState(keepWithoutRender<TakeTyped>)
  const [showSearch] = useState(keepWithoutRender<ShowOpenSearch>)
  const [popover, setPopover] = useState<PopoverActions | null>(null)
  const [opened, setOpened] = useState<Opened>()
  const isPhone = !useIsScreenFrom('sm')
  const fullscreen = !!opened?.fullscreen

  const open = () => {
    const anchor = anchorEl && 'current' in anchorEl ? anchorEl.current : anchorEl
    // The field may still show an earlier search, in an input for the form's validation.
    const search = trigger.get()?.querySelector<HTMLInputElement>('input[hidden]')?.value
    // The new picker does not continue a search whose answer is still loading.
    if (search && opened) showSearch.get()?.({ text: search, mistake: t('ERROR.INVALID_VALUE') })
    setOpened({ anchor: anchor ?? trigger.get(), fullscreen: isPhone, search, time: (opened?.time ?? 0) + 1 })
    onOpen?.()
  }
  /** Without a choice, a search that has found nothing stays marked in the field. */
  const dismiss = () => setOpened(undefined)
  // Called after the render, so that `onClose` can read a choice that was made in the same event.
  const isOpened = !!opened
  const tellClosed = useEffectEvent(() => onClose?.())
  useEffect(() => (isOpened ? () => tellClosed() : undefined), [isOpened])
  const close = ({ keepsSearch = false } = {}) => {
    if (!keepsSearch) showSearch.get()?.()
    dismiss()
  }
  /** Returns whether there is a field. A button only opens the picker. */
  const showInField = (search?: OpenSearch) => {
    showSearch.get()?.(search && { ...search, isAdded: !autoclose })
    return !!showSearch.get()
  }
  const confirmedSearch: ConfirmedSearch | undefined = opened
    ? {
        confirm: (text) => {
          setOpened({ ...opened, coming: text })
          showInField({ text })
        },
        keepTake: take.keep,
        fail: (text, mistake) => {
          coming.fail()
          close()
          if (!showInField({ text, mistake })) notify({ text: `${text}: ${mistake}`, variant: 'error' })
        },
        goOn: () => flushSync(() => close()),
        isHidden: opened.coming !== undefined,
      }
    : undefined
  useImperativeHandle(ref, () => ({ open, close }))
  const coming = useComingChoice(opened?.coming, picker.props.value, showInField)
  const unseen = showSearch.get() ? undefined : opened?.coming
  useOpenEntry({}, unseen, true)

  const leave = (how: Leaving) => {
    if (!take.get()?.(how)) dismiss()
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
      setTimeout(() => trigger.get()?.dispatchEvent(new KeyboardEvent('keydown', keys)))
    }
  }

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
      else showInField()
    },
    onResize: () => popover?.updatePosition(),
    ...(fullscreen && { onClose: () => leave('back'), fullscreen }),
  })
  const content = (
    <ClosePickerContext value={close}>
      <ConfirmedSearchContext value={confirmedSearch}>
        <TypedTextProvider key={opened?.time} initial={opened?.search} isConfirmed={opened?.coming !== undefined}>
          {shown}
          {footer}
        </TypedTextProvider>
      </ConfirmedSearchContext>
    </ClosePickerContext>
  )
  const visibility = { open: opened?.coming === undefined, keepMounted: true }
  return (
    <>
      <OpenSearchContext value={showSearch.keep}>
        {typeof children === 'function' ? children(target) : cloneElement(children, target as object)}
      </OpenSearchContext>
      {unseen !== undefined && <OpenSearchGuard text={unseen} />}
      {opened &&
        (fullscreen ? (
          <BareDialog
            fullScreen
            {...visibility}
            {...nameOf(trigger.get() ?? opened.anchor)}
            onClose={onClosed}
            slotProps={{ paper: { className: css.screen, onKeyDown } }}
          >
            <PickerLabelContext value={labelOf(trigger.get())}>{content}</PickerLabelContext>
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

/** While the answer to a confirmed text is loading, its field shows the text and the next save waits. */
function useComingChoice(text: string | undefined, value: unknown, showSearch: ShowOpenSearch) {
  const isComing = text !== undefined
  const answer = useRef<symbol>(undefined)
  useEffect(() => {
    if (!isComing) return
    answer.current = undefined
    let end: (answer?: symbol) => void
    delaySaveFor(
      new Promise((resolve) => {
        end = resolve
      }),
    )
    // Runs after the field has shown why nothing was found, so that a stopped save can name the reason.
    return () => end(answer.current)
  }, [isComing])
  const key = getPickerItemKey(value as AnyRecord)
  const shownKey = useRef(key)
  const follow = useEffectEvent(() => {
    if (shownKey.current === key) return
    shownKey.current = key
    showSearch(isComing ? { text } : undefined)
  })
  // The form can fill in another value, such as the main contact of a company. It replaces a search that has found nothing.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of the value
  useLayoutEffect(() => follow(), [key])
  const fail = () => {
    answer.current = NOTHING_FOUND
  }
  return { fail }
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

/** Stores a value without state, so that it causes no render. Forms have many pickers. */
function keepWithoutRender<Value>() {
  let value: Value | null = null
  return {
    get: () => value,
    keep: (next: Value | null) => {
      value = next
    },
  }
}
