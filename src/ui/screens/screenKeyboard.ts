import { useEffect } from 'react'
import { hasTouchScreen, isKeyboardOpen, scrollerAround, TEXT_FIELDS } from '../../lib/dom.ts'

/**
 * Ends pages, forms and dialogs above the keyboard of a phone, so that their foot stays visible. Most browsers do this
 * themselves, as `index.html` asks them to.
 */
export function useRoomForKeyboard() {
  useEffect(() => {
    const view = window.visualViewport
    if (!view) return
    const measure = () => {
      // Zooming in with two fingers also shrinks the visible part.
      const hidden = Math.round(window.innerHeight - (view.height + view.offsetTop) * Math.max(1, view.scale))
      document.documentElement.style.setProperty('--keyboard', `${Math.max(0, hidden)}px`)
    }
    const stop = new AbortController()
    for (const change of ['resize', 'scroll']) view.addEventListener(change, measure, { signal: stop.signal })
    return () => stop.abort()
  }, [])
  useWrittenLineInSight()
  usePageInPlace()
  useSteadyTaps()
}

/**
 * Keeps the page in its place when a form or a picker closes. The focus returns to its button while the keyboard still
 * covers half of the page, and the browser scrolls to it.
 */
function usePageInPlace() {
  useEffect(() => {
    const stop = new AbortController()
    const places = new WeakMap<EventTarget, number>()
    const note = ({ target }: Event) => {
      if (target instanceof Element) places.set(target, target.scrollTop)
    }
    const restore = ({ target }: FocusEvent) => {
      if (!(target instanceof Element) || target.matches(TEXT_FIELDS)) return
      if (!isKeyboardOpen() && !isPageCovered()) return
      // The browser has already scrolled, but reports it later.
      for (let area = scrollerAround(target); area; area = scrollerAround(area)) area.scrollTop = places.get(area) ?? 0
    }
    document.addEventListener('scroll', note, { capture: true, passive: true, signal: stop.signal })
    document.addEventListener('focusin', restore, { signal: stop.signal })
    return () => stop.abort()
  }, [])
}

/** Whether the keyboard is over the page. Phones with Safari do not make the page lower. */
function isPageCovered() {
  const view = window.visualViewport
  return !!view && hasTouchScreen() && Math.round(view.height * view.scale) < window.innerHeight
}

function useWrittenLineInSight() {
  useEffect(() => {
    const view = window.visualViewport
    if (!view) return
    const stop = new AbortController()
    let { width, height } = view
    const showIfSmaller = () => {
      // The user may read something else when they zoom with two fingers or close the keyboard.
      if (view.scale !== 1) return
      const hasLessRoom = view.width !== width || view.height < height
      width = view.width
      height = view.height
      if (hasLessRoom && hasTouchScreen()) showWrittenLine()
    }
    const showLater = () => hasTouchScreen() && requestAnimationFrame(showWrittenLine)
    // With an open keyboard, browsers do not scroll to a tapped field that is half covered by the foot.
    let tapped: EventTarget | null
    const keepTapped = ({ target }: PointerEvent) => {
      tapped = target instanceof Element ? target.closest(TEXT_FIELDS) : null
    }
    document.addEventListener('pointerdown', keepTapped, { capture: true, signal: stop.signal })
    document.addEventListener('focusin', ({ target }) => tapped === target && showLater(), { signal: stop.signal })
    // The editor for formatted texts adds lines itself, so the browser only scrolls to them at the next letter.
    document.addEventListener('keyup', ({ key }) => key === 'Enter' && showLater(), { signal: stop.signal })
    view.addEventListener('resize', showIfSmaller, { signal: stop.signal })
    return () => stop.abort()
  }, [])
}

/** Ignores the second of two quick taps if the keyboard has meanwhile moved another element below the finger. */
function useSteadyTaps() {
  useEffect(() => {
    const view = window.visualViewport
    if (!view) return
    const stop = new AbortController()
    let last: PointerEvent | undefined
    let height = 0
    let isMoved = false
    const compare = (tap: PointerEvent) => {
      isMoved =
        !!last &&
        view.height !== height &&
        tap.target !== last.target &&
        tap.timeStamp - last.timeStamp < 700 &&
        Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY) < 24
      last = tap
      height = view.height
    }
    const ignore = (event: MouseEvent) => {
      // Keys and scripts also cause clicks, without a place.
      if (!isMoved || !event.detail) return
      event.preventDefault()
      event.stopPropagation()
    }
    document.addEventListener('pointerdown', compare, { capture: true, signal: stop.signal })
    for (const step of ['mousedown', 'click'] as const)
      document.addEventListener(step, ignore, { capture: true, signal: stop.signal })
    return () => stop.abort()
  }, [])
}

/** Browsers do this when the keyboard opens, but not when the phone is turned, and not in every phone shell. */
function showWrittenLine() {
  const field = document.activeElement
  if (!field?.matches(TEXT_FIELDS)) return
  const around = scrollerAround(field)
  if (!around || field.clientHeight < around.clientHeight / 2) field.scrollIntoView({ block: 'nearest' })
  // A long text can be higher than the visible part. It can also scroll itself.
  for (let area: Element | null = field; area; area = scrollerAround(area)) {
    const line = endOfLine(field)
    if (line === undefined) return
    const { top, bottom } = area.getBoundingClientRect()
    const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(area)
    const below = line + 4 - bottom + (Number.parseFloat(scrollPaddingBottom) || 0)
    const above = line - LINE - top - (Number.parseFloat(scrollPaddingTop) || 0)
    if (below > 0) area.scrollTop += below
    else if (above < 0) area.scrollTop += above
  }
}

/** In px. */
const LINE = 24

/** The lower edge of the line with the caret; undefined in fields with one line. */
function endOfLine(field: Element) {
  if (field instanceof HTMLTextAreaElement) return endOfPlainLine(field)
  const selection = getSelection()
  const node = selection?.focusNode
  if (!selection?.rangeCount || !node || !field.contains(node)) return
  const line = selection.getRangeAt(0).getClientRects()[0]
  if (line) return line.bottom
  // An empty line has no text to measure. An empty field has no line.
  const { top, bottom } = (node instanceof Element ? node : field).getBoundingClientRect()
  return Math.min(bottom, top + LINE)
}

/** Browsers do not tell where the caret of a plain text is, so a copy with the text before it is measured. */
function endOfPlainLine(field: HTMLTextAreaElement) {
  const copy = field.cloneNode() as HTMLTextAreaElement
  copy.value = field.value.slice(0, field.selectionEnd)
  Object.assign(copy.style, { position: 'absolute', width: `${field.offsetWidth}px`, height: '0', minHeight: '0' })
  field.after(copy)
  const height = copy.scrollHeight - Number.parseFloat(getComputedStyle(copy).paddingBottom)
  copy.remove()
  return field.getBoundingClientRect().top + field.clientTop + height - field.scrollTop
}
