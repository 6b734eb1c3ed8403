import { type FocusEvent, useEffect, useRef } from 'react'
import { useIsLocked } from '../../data/locks.tsx'
import { hasTouchScreen, tabStops } from '../../lib/dom.ts'

/**
 * Keeps the focus in a form. An element loses it without an event when a colleague locks the record for a moment, or
 * when it disappears, as the button of a removed chip does. The focus then moves to the field that contained it.
 */
export function useKeptFocus() {
  const focused = useRef<HTMLElement>(null)
  const isLocked = useIsLocked()
  useEffect(() => {
    if (!isLocked && isFocusLostAround(focused.current)) focused.current?.focus({ preventScroll: true })
  }, [isLocked])

  const removals = useRef<MutationObserver>(null)
  const followRemoved = (changes: readonly MutationRecord[]) => {
    const lost = focused.current
    if (!lost || lost.isConnected) return
    focused.current = null
    const place = placeOf(lost, changes)
    // The component may move the focus itself.
    setTimeout(() => {
      if (isFocusLostAround(place)) focusNear(place)
    })
  }
  return {
    onFocusCapture: ({ target, currentTarget }: FocusEvent<HTMLElement>) => {
      focused.current = target
      removals.current ??= new MutationObserver(followRemoved)
      removals.current.observe(currentTarget, { childList: true, subtree: true })
    },
    onBlurCapture: ({ target }: FocusEvent<HTMLElement>) => {
      if (!target.matches(':disabled')) focused.current = null
    },
  }
}

/** Without a focused element, the page has the focus, or the dialog around the form. */
const isFocusLostAround = (element: Node | null) => !!element && !!document.activeElement?.contains(element)

/** The element that contained the removed one and is still there. */
const placeOf = (removed: Node, changes: readonly MutationRecord[]) =>
  changes.reduce(
    (place, { target, removedNodes }) => ([...removedNodes].some((node) => node.contains(place)) ? target : place),
    removed,
  )

function focusNear(place: Node) {
  if (hasTouchScreen()) return
  for (let around = place as Element | null; around?.closest('form'); around = around.parentElement) {
    const [next] = tabStops(around)
    if (next) return next.focus({ preventScroll: true })
  }
}
