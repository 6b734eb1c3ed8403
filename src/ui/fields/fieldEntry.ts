import {
  type FocusEvent,
  type KeyboardEvent as KeyEvent,
  type MouseEvent,
  type RefObject,
  useLayoutEffect,
} from 'react'
import { flushSync } from 'react-dom'
import { isPressed } from '../../lib/dom.ts'
import { isLetter, isPasting } from '../../lib/keys.ts'

/** The field that keeps its caret and selection while the user is in another window. */
let keptField: EventTarget | null = null
const keepField = ({ target, relatedTarget }: globalThis.FocusEvent) => {
  const isKept = target === document.activeElement && !relatedTarget && !document.hasFocus()
  keptField = isKept ? target : null
}
addEventListener('focusout', keepField, true)

/** Firefox can report the click that leads back before the window has the focus, and then never that the field loses it. */
const leaveKeptField = ({ target }: globalThis.MouseEvent) => {
  if (document.hasFocus() || !(keptField instanceof Node) || keptField.contains(target as Node)) return
  keptField.dispatchEvent(new FocusEvent('focusout', { bubbles: true, relatedTarget: target }))
}
addEventListener('mousedown', leaveKeptField, true)

/** Whether a field gets or loses the focus only because the user changes the window. Then they can go on typing. */
export const isWindowChange = ({ currentTarget }: FocusEvent) => currentTarget === keptField

/**
 * Selects the whole text of a field that gets the focus, so that typing replaces it. The first click into the field
 * leaves it selected, even if the user has reached it with Tab. The next one places the caret, but never beside a 0: the
 * typed digits would be added to it. A click that leads back from another window moves nothing.
 */
export function selectAll(event: FocusEvent<HTMLInputElement>) {
  if (isWindowChange(event)) return
  const { currentTarget: input } = event
  let isFirstClick = !isPressed(input)
  let left: string | undefined
  input.onblur = () => {
    left = input.value
  }
  input.onmousedown = (event) => {
    const isSelected = input.selectionStart === 0 && input.selectionEnd === input.value.length
    const keepsSelection = isFirstClick || /^[0,]+$/.test(input.value)
    const isKept = input.value === left || (isSelected && keepsSelection)
    if (document.activeElement === input && isKept) event.preventDefault()
    isFirstClick = false
    left = undefined
  }
  if (isFirstClick) return input.select()
  // The browser places the caret after this event. Select when the press ends, unless the user has dragged a selection.
  const select = () => {
    if (document.activeElement === input && input.selectionStart === input.selectionEnd) input.select()
  }
  document.addEventListener('click', select, { capture: true, once: true })
}

/** For addresses and searches. Phones then neither capitalise nor correct what the user types, such as a name. */
export const asTyped = { autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false } as const

/** Some fields store their text when they are left. */
export const storeText = (field: EventTarget) => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))

/**
 * Opens a picker when the user types on its button. It opens before the browser writes the letter, so that the search
 * field receives it. Any other element that has the focus then, such as a list without a search field, receives the key.
 */
export function openByTyping(event: KeyEvent, open: () => void) {
  if (!isLetter(event) && !isPasting(event)) return
  flushSync(open)
  const focused = document.activeElement
  if (!focused || focused === event.target || focused.matches('input, textarea')) return
  const isUnused = focused.dispatchEvent(new KeyboardEvent('keydown', event.nativeEvent))
  if (!isUnused) event.preventDefault()
}

/**
 * Tab goes from field to field. The right arrow key leads from the end of a field to the icons and chips in its box, the
 * left one back. Letters typed there belong to the field.
 */
export function moveInField(event: KeyEvent<HTMLElement>, field: HTMLElement | null) {
  const { key, target, currentTarget: box, defaultPrevented, repeat, shiftKey, ctrlKey, metaKey, altKey } = event
  const stops = [field, ...box.querySelectorAll<HTMLElement>('[tabindex="-1"]:not([data-clear])')]
  const index = stops.indexOf(target as HTMLElement)
  if (index < 0 || defaultPrevented) return
  if (index > 0) openByTyping(event, () => field?.focus())
  const step = { ArrowRight: 1, ArrowLeft: -1 }[key]
  const next = step && stops[index + step]
  if (!next || shiftKey || ctrlKey || metaKey || altKey) return
  // A held key stops at the end of the text.
  if (target === field && (repeat || !isCaretAtEnd(field))) return
  event.preventDefault()
  next.focus()
}

/** A click on the unit, an icon without a function or the edge of the box belongs to the field. */
export function enterFromBox(event: MouseEvent<HTMLElement>, field: HTMLElement | null) {
  const { target, currentTarget: box } = event
  const own = (target as Element).closest('input, textarea, button, a, label, [tabindex]')
  if (!field || !box.contains(target as Node) || (own && box.contains(own))) return
  // Otherwise the browser takes the focus from the field again.
  event.preventDefault()
  field.focus()
}

const isCaretAtEnd = (field: HTMLElement) =>
  field.matches('button, [readonly]') ||
  (field as HTMLInputElement).selectionStart === (field as HTMLInputElement).value.length

/** Selects a value that arrives while the user is in the field and has typed nothing, so that typing replaces it. */
export function useArrivingValue(input: RefObject<HTMLInputElement | null>, text: string, isTyped: boolean) {
  useLayoutEffect(() => {
    if (!isTyped && document.activeElement === input.current) input.current?.select()
  }, [input, text, isTyped])
}
