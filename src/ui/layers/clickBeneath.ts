import type { PopoverProps } from '@mui/material/Popover'
import type { MouseEvent as ReactMouseEvent } from 'react'
import { flushSync } from 'react-dom'
import { hasTouchScreen } from '../../lib/dom.ts'
import button from '../buttons/button.module.css'

const TARGETS = 'button, input, textarea, select, label, [contenteditable="true"]'

/**
 * Passes the click that closes a popover on to the field or button beneath it. Otherwise the user would have to click
 * twice, or would type into the wrong field. Links do not receive it, because they would leave the page. Rows only do if the
 * popover belongs to a field: a click beside a filter must not change the selection. On touch screens, people tap anywhere
 * to close a popover, so it only passes taps on the button that submits a form, and if `passesOtherTaps` is set, on what
 * `isAimedAt` names.
 */
export const passingClicks = (
  { onClose, anchorEl }: Pick<PopoverProps, 'onClose' | 'anchorEl'>,
  passesOtherTaps = true,
) =>
  onClose &&
  ((event: object, reason: 'backdropClick' | 'escapeKeyDown') => {
    const isOfField = anchorEl instanceof Element && !!anchorEl.closest('form, [data-self-saving]')
    if (reason !== 'backdropClick') return onClose(event, reason)
    const { clientX, clientY, currentTarget } = event as ReactMouseEvent
    const layer = currentTarget.parentElement!
    // Searched before closing, because that can move the fields.
    const beneath = document.elementsFromPoint(clientX, clientY).find((element) => !layer.contains(element))
    const target = beneath && targetAt(beneath, passesOtherTaps && isOfField)
    const cell = isOfField && beneath ? cellAt(beneath) : null
    flushSync(() => onClose(event, reason))
    if (layer.isConnected && !layer.closest('[inert]')) return
    if (!target) {
      for (const type of ['mousedown', 'mouseup', 'click']) cell?.dispatchEvent(mouseEvent(type, clientX, clientY))
      return
    }
    // A click on the button of the popover only closes it.
    if (target === document.activeElement || (anchorEl instanceof Element && anchorEl.contains(target))) return
    clickOn(target, clientX, clientY)
  })

/** What a click at this element is meant for. On touch screens, many taps only close the panel. */
function targetAt(element: Element, passesOtherTaps = true) {
  const found = element.closest<HTMLElement>(TARGETS)
  const target = found instanceof HTMLLabelElement ? found.control : found
  if (!target || !hasTouchScreen() || target.matches(MAIN_BUTTON)) return target
  return passesOtherTaps && isAimedAt(target, element) ? target : null
}

const MAIN_BUTTON = `.${button.primary}[type="submit"]`

/** Headings that fold a section, the text beside a box, and small icons are easily hit by a tap beside the panel. */
function isAimedAt(target: HTMLElement, element: Element) {
  if (target.matches('[type="checkbox"]')) return element === target
  if (!target.matches('button') || target.matches('[aria-haspopup]')) return true
  return !target.matches('[aria-expanded]') && !!target.textContent.trim()
}

const cellAt = (element: Element) => (hasTouchScreen() || element.closest('a') ? null : element.closest('[role=row] *'))

/**
 * The same rule for a panel that does not cover the page: of what lies beside it, only fields, buttons and rows receive the
 * click that closes it. Call it when the user releases the mouse button.
 */
export function stopClickBeneath(element: Element, passesOtherTaps = true) {
  if (targetAt(element, passesOtherTaps) || cellAt(element)) return
  const stop = (event: MouseEvent) => {
    event.stopPropagation()
    event.preventDefault()
  }
  window.addEventListener('click', stop, { capture: true, once: true })
  // There is no click if the user has released the button elsewhere.
  setTimeout(() => window.removeEventListener('click', stop, true))
}

/** Does what the user's click at this place would do. */
export function clickOn(target: HTMLElement, x: number, y: number) {
  flushSync(() => target.focus({ preventScroll: true }))
  placeCaret(target, x, y)
  target.dispatchEvent(mouseEvent('click', x, y))
}

const mouseEvent = (type: string, clientX: number, clientY: number) =>
  new MouseEvent(type, { bubbles: true, cancelable: true, view: window, clientX, clientY })

/** Places the caret where the user has clicked. Without browser support it stays at the end or the beginning. */
function placeCaret(field: HTMLElement, x: number, y: number) {
  const place = document.caretPositionFromPoint?.(x, y)
  if (!place || !field.contains(place.offsetNode)) return
  const isInput = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
  if (!isInput) getSelection()?.collapse(place.offsetNode, place.offset)
  // A date selects its day with the first click, so that a whole date can be typed.
  else if (field.selectionStart === field.selectionEnd && field.selectionStart !== null)
    field.setSelectionRange(place.offset, place.offset)
}
