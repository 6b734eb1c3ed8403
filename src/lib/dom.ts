import { type Ref, type SyntheticEvent, useMemo, useState, useSyncExternalStore } from 'react'

/** Lower bounds of the screen widths in pixels. */
export const BREAKPOINTS = { xs: 0, sm: 600, md: 768, lg: 1024, xl: 1280, xxl: 1920 } as const

/** One reference that hands the element to all given ones. */
export const mergeRefs =
  <T>(...refs: (Ref<T> | undefined)[]) =>
  (element: T | null) => {
    for (const ref of refs) {
      if (typeof ref === 'function') ref(element)
      else if (ref) ref.current = element
    }
  }

/** Writes a text into an input as if it had been typed, so that the form notices. */
export function setNativeInputValue(input: HTMLInputElement | null | undefined, text: string) {
  if (!input) return
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text)
  input.dispatchEvent(new Event('change', { bubbles: true }))
  input.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Puts a text on the clipboard, on pages from plain http in the old way. Fails where the browser refuses. */
export async function copyText(text: string): Promise<void> {
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  const give = (event: ClipboardEvent) => {
    event.preventDefault()
    event.clipboardData?.setData('text/plain', text)
  }
  document.addEventListener('copy', give, { once: true })
  if (!document.execCommand('copy')) throw new Error('navigator.clipboard is not supported')
}

export const withStopPropagation =
  <E extends SyntheticEvent>(handler?: (event: E) => void) =>
  (event: E) => {
    event.stopPropagation()
    handler?.(event)
  }

/** The given class replaces the base. */
export const overrideClassName = (base: string, given?: string) => given || base

/** Whole pixels of a length in rem. */
export const remToPx = (rem: number | string) => Math.trunc(Number.parseFloat(String(rem)) * fontSize())

/** The zoom of the page writes it into the body; asking the browser would make it lay out the page first. */
const fontSize = () => Number.parseFloat(document.body.style.fontSize || getComputedStyle(document.body).fontSize)

/** The same for as long as it is shown: whoever changes the size of the text says so as a resized window does. */
export const useRemToPx = (rem: number | string) => useSyncExternalStore(onResize, () => remToPx(rem))

function onResize(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}

const origin = (vertical: 'bottom' | 'top') => ({ vertical, horizontal: 'center' }) as const

/** What a popover needs to open at the element that was clicked, and to give the focus back to it. */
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

/** Whether the window is at least as wide as a breakpoint says. */
export function useIsScreenFrom(width: keyof typeof BREAKPOINTS) {
  const { subscribe, matches } = useMemo(() => watchMedia(`(min-width: ${BREAKPOINTS[width]}px)`), [width])
  return useSyncExternalStore(subscribe, matches)
}

/** The class of the window's width under which settings keep a value for each. */
export function useScreenWidth() {
  const [isDesk, isSmallDesk, isTablet] = [useIsScreenFrom('xl'), useIsScreenFrom('md'), useIsScreenFrom('sm')]
  return isDesk ? 'xl' : isSmallDesk ? 'lg' : isTablet ? 'md' : 'sm'
}

function watchMedia(query: string) {
  const media = window.matchMedia?.(query)
  let onScreen = true
  return {
    subscribe: (listener: () => void) => {
      media?.addEventListener('change', listener)
      return () => media?.removeEventListener('change', listener)
    },
    matches: () => {
      if (media && !isOnPaper) onScreen = media.matches
      return onScreen
    },
  }
}

/** Paper is narrower than the window; what is printed is what was on the screen. */
let isOnPaper = false
window.addEventListener('beforeprint', () => {
  isOnPaper = true
})
window.addEventListener('afterprint', () => {
  isOnPaper = false
})

/** Where the text of an input ends on the screen: a click beyond it puts the caret there too. */
export function rightEndOfText(input: HTMLInputElement) {
  const { font, paddingLeft, borderLeftWidth } = getComputedStyle(input)
  const paper = document.createElement('canvas').getContext('2d')
  if (!paper) return Number.POSITIVE_INFINITY
  paper.font = font
  const start = input.getBoundingClientRect().left + Number.parseFloat(paddingLeft) + Number.parseFloat(borderLeftWidth)
  return start + paper.measureText(input.value).width
}
