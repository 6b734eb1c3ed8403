import { type ComponentType, type FormEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { type Location, useBlocker, useHref, useLocation, useNavigate } from 'react-router'
import { allAgree, hasObjections, useHasUnsavedWords, useUnsavedWords } from '../stack/leaving.ts'

/** Takes a layer away, unless it asks first and the user stays; `withPage` when the page below has already gone. */
type Leave = (withPage: boolean) => void

/** Where the page stands among the steps of this visit, as the router counts them. */
let position = 0

/** What lies over the page, the one opened last at the end. */
const layers: { path: string; leave: Leave }[] = []

/**
 * Stands in whatever lies over a page while it is open: a drawer, a dialog, a menu, a later view of a form. All of them
 * follow one rule. The browser's Back takes away what was opened last, as Escape does; another page takes them all.
 */
export function Layer({ leave }: { leave: Leave }) {
  const onLeave = useEffectEvent(leave)
  useLayoutEffect(() => {
    const layer = { path: location.pathname, leave: (withPage: boolean) => onLeave(withPage) }
    layers.push(layer)
    if (position === 0 && history.state?.idx === 0 && !history.state.hasSpare) addSpareStep()
    return () => void layers.splice(layers.indexOf(layer), 1)
  }, [])
  return null
}

/**
 * Before the first step of a visit there is nothing to go back to but another site. So the step is made twice, and a way
 * back to the lower one takes a layer away or, where nothing lies over the page, goes on to that site.
 */
function addSpareStep() {
  const { state } = history
  history.replaceState({ ...state, isSpare: true }, '')
  history.pushState({ ...state, isSpare: false, hasSpare: true }, '')
}

interface KitLayer {
  open: boolean
  // biome-ignore lint/suspicious/noExplicitAny: each control of the kit has events and reasons of its own
  onClose?: (event: any, reason: any) => void
}

/** Gives a dialog, popover or menu of the kit its place among the layers. */
export function layered<Props extends KitLayer>(Kit: ComponentType<Props>) {
  return function LayeredKit(props: Props) {
    const { open, onClose } = props
    const opening = useOpening(open)
    const [isTyped, setTyped] = useState(false)
    if (isTyped && !open) setTyped(false)
    const onInput = ({ target }: FormEvent) => setTyped((was) => was || isWriting(target as Element))
    return (
      <>
        {open && <Layer leave={() => onClose?.({}, 'escapeKeyDown')} />}
        {isTyped && <UnsavedWords />}
        {/* Every screen holds many that nobody ever opens. */}
        {opening > 0 && <Kit key={opening} {...props} onInput={onInput} {...goneAtOnce(open)} />}
      </>
    )
  }
}

/** What is typed into a dialog counts when it is applied: until then it would be lost with the page. */
function UnsavedWords() {
  useUnsavedWords(true)
  return null
}

/** Not whoever searches, and not where every word is saved by itself. */
const isWriting = (field: Element) =>
  field.matches('textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=search], [role])') &&
  !field.closest('[data-self-saving]')

/** Counts how often something was opened, from 1 on: as its key, so that nobody meets what is still fading from the last time. */
export function useOpening(open: boolean) {
  const [last, setLast] = useState({ open, count: open ? 1 : 0 })
  if (open !== last.open) setLast({ open, count: last.count + (open ? 1 : 0) })
  return last.count
}

/** While what was closed fades, it neither catches a click or a key meant for the page nor takes words with it. */
export const goneAtOnce = (open: boolean) => ({ inert: !open || undefined, closeAfterTransition: false })

/**
 * The rest of a double click belongs to what its first half has met. Meanwhile that may have opened a choice under the
 * pointer, closed the form that lay over another button, or brought the next line to its place: none of them is meant.
 */
function useWholeDoubleClicks() {
  useEffect(() => {
    let layer: Element | undefined
    let line: Element | null
    const keep = (event: MouseEvent) => {
      const { target } = event
      if (!(target instanceof Element)) return
      if (event.detail < 2) {
        layer = layerAt(target)
        line = target.closest('li')
      } else if (layerAt(target) !== layer || (line && !line.isConnected && event.type !== 'dblclick')) {
        event.stopPropagation()
        event.preventDefault()
      }
    }
    for (const name of PARTS_OF_DOUBLE_CLICK) window.addEventListener(name, keep, true)
    return () => {
      for (const name of PARTS_OF_DOUBLE_CLICK) window.removeEventListener(name, keep, true)
    }
  }, [])
}

const PARTS_OF_DOUBLE_CLICK = ['mousedown', 'click', 'dblclick'] as const

/** The page, or what the kit has put beside it. */
const layerAt = (target: Element) => [...document.body.children].find((child) => child.contains(target))

/** While a step back of the program itself is on its way; a browser that has nowhere to go says nothing. */
let ownStep: ReturnType<typeof setTimeout> | undefined
const endOwnStep = () => {
  clearTimeout(ownStep)
  ownStep = undefined
}

/** For a step back that the program takes itself: it means the page, whatever lies over it. */
export function stepBack() {
  endOwnStep()
  ownStep = setTimeout(endOwnStep, 1000)
  history.back()
}

/** The layer that a step back takes away in place of the page. */
function layerOfStep() {
  const isBack = history.state?.idx === position - 1
  const isOwn = !!ownStep
  endOwnStep()
  return isBack && !isOwn ? layers.at(-1) : undefined
}

/** A step that was held back is undone a moment later; what a layer does to the address as it leaves would be lost in it. */
function afterReturn(then: () => void) {
  if ((history.state?.idx ?? 0) === position) then()
  else window.addEventListener('popstate', then, { once: true })
}

/**
 * Stands once in the application and decides where the browser may go. A step back takes away a layer; a link, a reload
 * or a closed tab asks before it takes unsaved changes along.
 */
export function LayerNavigation() {
  useWholeDoubleClicks()
  const here = useLocation()
  const { pathname, state, key } = here
  const navigate = useNavigate()
  const met = useRef<(typeof layers)[number]>(undefined)
  /** Opened while the program's own step back is still on its way and would take it along: it waits for its turn. */
  const early = useRef<Location>(undefined)
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    if (historyAction === 'PUSH') {
      early.current = ownStep && nextLocation
      if (early.current) return true
    }
    met.current = historyAction === 'POP' ? layerOfStep() : undefined
    const keepsView = historyAction === 'REPLACE' && nextLocation.state?.keepsView
    const isHeld =
      !!met.current || (hasObjections() && currentLocation.pathname !== nextLocation.pathname && !keepsView)
    if (isHeld) early.current = undefined
    return isHeld
  })
  const answer = useEffectEvent((leave: boolean) => {
    if (blocker.state === 'blocked') blocker[leave ? 'proceed' : 'reset']()
  })
  useEffect(() => {
    if (blocker.state !== 'blocked' || early.current) return
    if (!met.current) return void allAgree().then((leave) => answer(leave))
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
  // The router does not hear of the spare step: for it, nothing has moved.
  const address = useHref(here)
  const skipSpareStep = useEffectEvent((event: PopStateEvent) => {
    if (!event.state?.isSpare || position !== 0) return
    event.stopImmediatePropagation()
    const layer = layers.at(-1)
    if (layer) {
      history.forward()
      layer.leave(false)
    } else {
      // Where no other site is, one stays.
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
      if (layer.path === location.pathname) continue
      if (keepsView) layer.path = location.pathname
      else layer.leave(true)
    }
  }, [pathname, keepsView])

  // Only while something would be lost: a page with such a listener is held up by every link out of it.
  const hasUnsaved = useHasUnsavedWords()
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

/** The browser announces these as if the page were left, but the phone or the mail program takes them. */
const OTHER_PROGRAM = 'a[href^="tel:"], a[href^="mailto:"]'

/** Whether something lies over the page, with an address or without. */
export const isPageCovered = () => layers.length > 0 || location.pathname.includes('/details/')
