import { type Ref, useMemo, useState, useSyncExternalStore } from 'react'
import { DESK, LANDSCAPE } from './phone.ts'

/** Lower bounds of the screen widths in pixels. */
export const BREAKPOINTS = { xs: 0, sm: 600, md: 768, lg: 1024, xl: 1280, xxl: 1920 } as const

/** Combines several refs into one. */
export const mergeRefs =
  <T>(...refs: (Ref<T> | undefined)[]) =>
  (element: T | null) => {
    for (const ref of refs) {
      if (typeof ref === 'function') ref(element)
      else if (ref) ref.current = element
    }
  }

/** The controls inside an element that Tab reaches. */
export const tabStops = (within: Element | null) => [
  ...(within?.querySelectorAll<HTMLElement>(
    ':is(input, textarea, button, a[href], [contenteditable=true], [tabindex]):not(:disabled, [tabindex="-1"], [hidden], [hidden] *)',
  ) ?? []),
]

/** The selector of everything that a user can type in. */
export const TEXT_FIELDS = 'input, textarea, [contenteditable=true]'

/** On touch screens, the focus of a text field opens a keyboard that covers half of the page. */
export const hasTouchScreen = () => !!window.matchMedia?.('(pointer: coarse)').matches

/** Sets the value of an input and fires its events, so that React and the form notice the change. */
export function setNativeInputValue(input: HTMLInputElement | null | undefined, text: string) {
  if (!input) return
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text)
  input.dispatchEvent(new Event('change', { bubbles: true }))
  input.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * Copies a text to the clipboard. Pages on plain http have no `navigator.clipboard` and use `execCommand`. Rejects when
 * the browser refuses.
 */
export async function copyText(text: string): Promise<void> {
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  const give = (event: ClipboardEvent) => {
    event.preventDefault()
    event.clipboardData?.setData('text/plain', text)
  }
  document.addEventListener('copy', give, { once: true })
  if (!document.execCommand('copy')) throw new Error('navigator.clipboard is not supported')
}

/** Converts rem to whole pixels. */
export const remToPx = (rem: number | string) => Math.trunc(Number.parseFloat(String(rem)) * fontSize())

/** Reads the inline style that the page zoom sets on the body: `getComputedStyle` would force a layout. */
const fontSize = () => Number.parseFloat(document.body.style.fontSize || getComputedStyle(document.body).fontSize)

/** Like `remToPx`, but updates when the font size changes: `PageZoom` then fires a resize event. */
export const useRemToPx = (rem: number | string) => useSyncExternalStore(onResize, () => remToPx(rem))

function onResize(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}

const origin = (vertical: 'bottom' | 'top') => ({ vertical, horizontal: 'center' }) as const

/** State of a popover: opens at the clicked element and returns the focus to it on close. */
export function usePopoverState(position?: 'bottom' | 'top') {
  const [anchorEl, setAnchorEl] = useState<HTMLElement | null>(null)
  return {
    anchorEl,
    open: Boolean(anchorEl),
    handleClick: (event?: { currentTarget?: EventTarget | null }, element?: HTMLElement) =>
      setAnchorEl(element ?? (event?.currentTarget as HTMLElement | null | undefined) ?? document.body),
    onClose: () => {
      anchorEl?.focus()
      setAnchorEl(null)
    },
    anchorOrigin: position && origin(position),
    transformOrigin: position && origin(position === 'bottom' ? 'top' : 'bottom'),
  }
}

/**
 * Whether the window is at least as wide as the breakpoint. `sm` and `md` exclude phones in landscape, so that turning a
 * phone does not replace the view that the user is working in.
 */
export const useIsScreenFrom = (width: keyof typeof screens) =>
  useMedia(screens[width], width === 'sm' || width === 'md' ? isKeyboardOpen : undefined)

/** The page without a keyboard. */
let room = { width: 0, height: 0 }
const measure = () => {
  if (innerWidth !== room.width || innerHeight > room.height) room = { width: innerWidth, height: innerHeight }
}
measure()
window.addEventListener('resize', measure)
/** An open keyboard lowers the page. A small tablet would become a phone, and replace the field that is being written. */
export const isKeyboardOpen = () => hasTouchScreen() && innerHeight < room.height

const UPRIGHT = `(not ${LANDSCAPE})`
const from = (width: keyof typeof BREAKPOINTS) => `(min-width: ${BREAKPOINTS[width]}px)`
const screens = { sm: `${from('sm')} and ${UPRIGHT}`, md: DESK, lg: from('lg'), xl: from('xl') }

/** False on phones in landscape. */
export const useIsUpright = () => useMedia(UPRIGHT)

function useMedia(query: string, keepsAnswer?: () => boolean) {
  const { subscribe, matches } = useMemo(() => watchMedia(query, keepsAnswer), [query, keepsAnswer])
  return useSyncExternalStore(subscribe, matches)
}

/** The width class under which settings store one value per screen width. */
export function useScreenWidth() {
  const [isDesk, isSmallDesk, isTablet] = [useIsScreenFrom('xl'), useIsScreenFrom('md'), useIsScreenFrom('sm')]
  return isDesk ? 'xl' : isSmallDesk ? 'lg' : isTablet ? 'md' : 'sm'
}

function watchMedia(query: string, keepsAnswer = () => false) {
  const media = window.matchMedia?.(query)
  let onScreen: boolean | undefined
  return {
    subscribe: (listener: () => void) => {
      media?.addEventListener('change', listener)
      return () => media?.removeEventListener('change', listener)
    },
    matches: () => {
      const isNew = media && !isOnPaper && media.matches !== onScreen
      if (isNew && (onScreen === undefined || !keepsAnswer())) onScreen = media.matches
      return onScreen ?? true
    },
  }
}

/** While printing, media queries match the paper. The layout keeps the result for the screen. */
let isOnPaper = false
window.addEventListener('beforeprint', () => {
  isOnPaper = true
})
window.addEventListener('afterprint', () => {
  isOnPaper = false
})

let pressed: EventTarget | null = null
// After a drag or a native menu, browsers report no `mouseup`.
for (const type of ['mousedown', 'mouseup', 'dragstart', 'contextmenu'])
  window.addEventListener(type, ({ target }) => (pressed = type === 'mousedown' ? target : null), { capture: true })
/**
 * Whether the mouse or a finger is pressing an element. In Firefox, a field that gets the focus by a click does not match
 * `:active` yet.
 */
export const isPressed = (element: Element) => pressed instanceof Node && element.contains(pressed)

/**
 * Runs a task that moves parts of the page. If the user is clicking, it waits: the target would move away from the
 * pointer.
 */
export function afterClick(task: () => void) {
  if (pressed) window.addEventListener('mouseup', () => setTimeout(task), { once: true })
  else task()
}

/**
 * The horizontal position on the screen where the text of an input ends. A click to the right of it also sets the caret
 * there.
 */
export function rightEndOfText(input: HTMLInputElement) {
  const { fontWeight, fontSize, fontFamily, paddingLeft, borderLeftWidth } = getComputedStyle(input)
  const paper = document.createElement('canvas').getContext('2d')
  if (!paper) return Number.POSITIVE_INFINITY
  // The style's own `font` is empty if the digits have equal widths.
  paper.font = [fontWeight, fontSize, fontFamily].join(' ')
  const start = input.getBoundingClientRect().left + Number.parseFloat(paddingLeft) + Number.parseFloat(borderLeftWidth)
  return start + paper.measureText(input.value).width
}

/** The nearest scrolling ancestor. */
export function scrollerAround(element: Element | null) {
  let around = element?.parentElement
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) around = around.parentElement
  return around ?? null
}
