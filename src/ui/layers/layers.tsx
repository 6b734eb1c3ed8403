import {
  type ComponentType,
  createContext,
  type FormEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { type Location, useBlocker, useHref, useLocation, useNavigate } from 'react-router'
import { createListeners } from '../../lib/listeners.ts'
import { allAgree, hasObjections, useHasUnsavedInput, useUnsavedInput } from '../stack/leaving.ts'
import { useWholeDoubleClicks } from './doubleClicks.ts'

/** Closes a layer, unless the user decides to keep it. `withPage` means that the page below has already changed. */
type Leave = (withPage: boolean) => void

/** The index of the page in the history of this visit, as the router counts it. */
let position = 0

interface OpenLayer {
  path: string
  /** Counts all layers in the order of opening. */
  number: number
  leave: Leave
  staysBelowForms?: boolean
}

/** The open layers, the newest last. */
const layers: OpenLayer[] = []
let opened = 0
const { subscribe, tell } = createListeners()

const isBelowForm = ({ path, staysBelowForms }: OpenLayer, address: string) =>
  !!staysBelowForms && address.startsWith(`${path}/details/`)

/**
 * Render this in everything that opens over a page: a drawer, a dialog, a menu, a further view of a form. All of them
 * follow one rule: the browser's Back closes the newest layer, as Escape does, and opening another page closes all of
 * them.
 */
export function Layer({ leave, staysBelowForms }: Pick<OpenLayer, 'leave' | 'staysBelowForms'>) {
  const onLeave = useEffectEvent(leave)
  const own = useRef<OpenLayer>(undefined)
  useLayoutEffect(() => {
    // While code for a new layer loads, React hides the older ones and runs this again afterwards, in any order.
    own.current ??= {
      path: location.pathname,
      number: opened++,
      leave: (withPage) => onLeave(withPage),
      staysBelowForms,
    }
    const layer = own.current
    layers.push(layer)
    layers.sort((a, b) => a.number - b.number)
    if (position === 0 && history.state?.idx === 0 && !history.state.hasSpare) addSpareStep()
    return () => {
      layers.splice(layers.indexOf(layer), 1)
      tell()
    }
  }, [staysBelowForms])
  return null
}

/**
 * On the first page of a visit, Back would leave the site, even with an open layer. So this adds a second history entry
 * for the same page. Going back to the lower entry closes a layer or, if there is none, continues to the previous site.
 */
function addSpareStep() {
  const { state } = history
  history.replaceState({ ...state, isSpare: true }, '')
  history.pushState({ ...state, isSpare: false, hasSpare: true }, '')
}

interface KitLayer {
  open: boolean
  anchorEl?: unknown
  // biome-ignore lint/suspicious/noExplicitAny: the events and reasons differ between the kit's components
  onClose?: (event: any, reason: any) => void
}

/** False inside a layer that is fading out. Its text is already saved or discarded, so it must not stop anything. */
export const IsOpenContext = createContext(true)

/**
 * Adds a dialog, popover or menu of the kit to the layers. With `staysBelowForms`, it stays open below a form that opens
 * from it. `onClose` receives the reason "back" when the user goes back or opens another page.
 */
export function layered<Props extends KitLayer>(
  Kit: ComponentType<Props>,
  options: Pick<OpenLayer, 'staysBelowForms'> = {},
) {
  return function LayeredKit(props: Props) {
    const { open, onClose, anchorEl } = props
    const opening = useOpening(open)
    useLostAnchor(open && anchorEl, () => onClose?.({}, 'back'))
    const [isTyped, setTyped] = useState(false)
    if (isTyped && !open) setTyped(false)
    const onInput = ({ target }: FormEvent) => setTyped((was) => was || isWriting(target as Element))
    return (
      <>
        {open && <Layer {...options} leave={() => onClose?.({}, 'back')} />}
        {isTyped && <UnsavedInput />}
        {/* Most dialogs on a screen are never opened, so each is only mounted when it first opens. */}
        {opening > 0 && (
          <IsOpenContext value={open}>
            <Kit key={opening} {...props} onInput={onInput} {...goneAtOnce(open)} />
          </IsOpenContext>
        )}
      </>
    )
  }
}

/** A turned phone can show another toolbar. A menu without its button would jump into a corner. */
function useLostAnchor(anchor: unknown, close: () => void) {
  const look = useEffectEvent(() => {
    if (anchor instanceof Element && !anchor.isConnected) close()
  })
  useEffect(() => {
    if (!anchor) return
    // The page draws its new toolbar first.
    const lookLater = () => setTimeout(look, 100)
    window.addEventListener('resize', lookLater)
    return () => window.removeEventListener('resize', lookLater)
  }, [anchor])
}

/** Text in a dialog is lost with the page until the user confirms the dialog. */
function UnsavedInput() {
  useUnsavedInput(true)
  return null
}

/** Search fields, one-time codes, and fields that save or keep their text themselves do not count. */
const isWriting = (field: Element) =>
  field.matches(
    'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=search], [role], [autocomplete=one-time-code])',
  ) && !field.closest('[data-self-saving], [data-keeps-text]')

/**
 * Counts how often something was opened. Use it as a key: the next opening then never shows the content that is still
 * fading out.
 */
export function useOpening(open: boolean) {
  const [last, setLast] = useState({ open, count: open ? 1 : 0 })
  if (open !== last.open) setLast({ open, count: last.count + (open ? 1 : 0) })
  return last.count
}

/** Props for a layer that is fading out: it must not receive clicks or keys, nor keep unsaved text. */
export const goneAtOnce = (open: boolean) => ({ inert: !open || undefined, closeAfterTransition: false })

/**
 * Set while a step back of the program is in progress. It is reset by a timer, because the browser fires no event if
 * there is nothing to go back to.
 */
let ownStep: ReturnType<typeof setTimeout> | undefined
const endOwnStep = () => {
  clearTimeout(ownStep)
  ownStep = undefined
}

/** Goes back one page, even if a layer is open. */
export function stepBack() {
  endOwnStep()
  ownStep = setTimeout(endOwnStep, 1000)
  history.back()
}

/** The layer that a step back closes instead of leaving the page. */
function layerOfStep(address: string) {
  const isBack = history.state?.idx === position - 1
  const isOwn = !!ownStep
  endOwnStep()
  return isBack && !isOwn ? layers.findLast((layer) => !isBelowForm(layer, address)) : undefined
}

/**
 * Waits until the browser has undone a blocked step back. Otherwise the undo would also revert changes that a closing
 * layer makes to the address.
 */
function afterReturn(then: () => void) {
  if ((history.state?.idx ?? 0) === position) then()
  else window.addEventListener('popstate', then, { once: true })
}

/**
 * Decides whether the browser may leave the page. Render it once in the application. A step back closes the newest
 * layer. A link, a reload or closing the tab asks first if changes would be lost.
 */
export function LayerNavigation() {
  useWholeDoubleClicks()
  const here = useLocation()
  const { pathname, state, key } = here
  const navigate = useNavigate()
  const met = useRef<(typeof layers)[number]>(undefined)
  /**
   * A page that was opened while a step back of the program is in progress, which would undo it. It opens afterwards.
   */
  const early = useRef<Location>(undefined)
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    if (historyAction === 'PUSH') {
      early.current = ownStep && nextLocation
      if (early.current) return true
    }
    met.current = historyAction === 'POP' ? layerOfStep(currentLocation.pathname) : undefined
    const keepsView = historyAction === 'REPLACE' && nextLocation.state?.keepsView
    const isHeld =
      !!met.current ||
      (currentLocation.pathname !== nextLocation.pathname && !keepsView && hasObjections(nextLocation.pathname))
    if (isHeld) early.current = undefined
    return isHeld
  })
  const answer = useEffectEvent((leave: boolean) => {
    if (blocker.state === 'blocked') blocker[leave ? 'proceed' : 'reset']()
  })
  useEffect(() => {
    if (blocker.state !== 'blocked' || early.current) return
    if (!met.current) return void allAgree(blocker.location.pathname).then((leave) => answer(leave))
    answer(false)
    const { leave } = met.current
    afterReturn(() => leave(false))
  }, [blocker.state, blocker.location])

  const openEarly = useEffectEvent(() => {
    const next = early.current
    early.current = undefined
    if (next) void navigate(next, { state: next.state })
  })
  useEffect(() => {
    position = history.state?.idx ?? 0
    openEarly()
  }, [key])
  // The router must not receive the event of the extra history entry: for it, the page has not changed.
  const address = useHref(here)
  const skipSpareStep = useEffectEvent((event: PopStateEvent) => {
    if (!event.state?.isSpare || position !== 0) return
    event.stopImmediatePropagation()
    const layer = layers.at(-1)
    if (layer) {
      // Another step back before the browser has returned would leave the site.
      window.addEventListener('popstate', () => layer.leave(false), { once: true })
      history.forward()
    } else {
      // If there is no previous site, the page stays.
      history.replaceState(event.state, '', address)
      history.back()
    }
  })
  useEffect(() => {
    const listen = (event: PopStateEvent) => skipSpareStep(event)
    window.addEventListener('popstate', listen, true)
    return () => window.removeEventListener('popstate', listen, true)
  }, [])
  const keepsView = !!state?.keepsView
  useEffect(() => {
    for (const layer of layers.toReversed()) {
      if (layer.path === location.pathname || isBelowForm(layer, location.pathname)) continue
      if (keepsView) layer.path = location.pathname
      else layer.leave(true)
    }
  }, [pathname, keepsView])

  // Only while there are unsaved changes: a `beforeunload` listener slows down every navigation away from the page.
  const hasUnsaved = useHasUnsavedInput()
  useEffect(() => {
    if (!hasUnsaved) return
    let handedOver = Number.NEGATIVE_INFINITY
    const note = ({ target, timeStamp }: MouseEvent) => {
      if (target instanceof Element && target.closest(OTHER_PROGRAM)) handedOver = timeStamp
    }
    const ask = (event: BeforeUnloadEvent) => {
      if (event.timeStamp - handedOver > 1000) event.preventDefault()
    }
    window.addEventListener('click', note, true)
    window.addEventListener('beforeunload', ask)
    return () => {
      window.removeEventListener('click', note, true)
      window.removeEventListener('beforeunload', ask)
    }
  }, [hasUnsaved])
  return null
}

/** Browsers fire `beforeunload` for these links, too, but they open the phone or mail program and the page stays. */
const OTHER_PROGRAM = 'a[href^="tel:"], a[href^="mailto:"]'

/** Whether a layer lies over the page, with or without its own address. */
export const isPageCovered = () => layers.length > 0 || location.pathname.includes('/details/')

/** `open`, but as long as another layer covers the page, it does not become true. */
export function useOpenWhenUncovered(open: boolean) {
  // Forms with an address have no layer.
  useLocation()
  const [isOpen, setOpen] = useState(false)
  const isFree = useSyncExternalStore(subscribe, () => isOpen || !isPageCovered())
  if (isOpen !== (open && isFree)) setOpen(open && isFree)
  return open && isFree
}
