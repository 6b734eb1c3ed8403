import { useEffect, useLayoutEffect, useRef, useState } from 'react'

/** In milliseconds, as in common operating systems. */
export const DOUBLE_CLICK = 500

/**
 * The second click of a double click only counts in the cell, line or layer of the first. Anything else has just appeared
 * under the pointer. Lists still receive the `dblclick` event, and open the record that was clicked first.
 */
export function useWholeDoubleClicks() {
  useEffect(() => {
    let layer: Element | undefined
    let place: Element | null
    // A click after typing is a new one, however fast the browser counts it as the second.
    let hasTyped = false
    const type = () => {
      hasTyped = true
    }
    const keep = (event: MouseEvent) => {
      const { target } = event
      if (!(target instanceof Element)) return
      if (event.detail < 2 || hasTyped) {
        hasTyped = false
        layer = layerAt(target)
        place = target.closest('[role=gridcell], li')
      } else if (layerAt(target) !== layer || (event.type !== 'dblclick' && place && !place.contains(target))) {
        event.stopPropagation()
        event.preventDefault()
      }
    }
    for (const name of PARTS_OF_DOUBLE_CLICK) window.addEventListener(name, keep, true)
    window.addEventListener('input', type, true)
    return () => {
      window.removeEventListener('input', type, true)
      for (const name of PARTS_OF_DOUBLE_CLICK) window.removeEventListener(name, keep, true)
    }
  }, [])
}

const PARTS_OF_DOUBLE_CLICK = ['mousedown', 'click', 'dblclick'] as const

/** The page, or a layer that the kit has added beside it. */
const layerAt = (target: Element) => [...document.body.children].find((child) => child.contains(target))

/**
 * Returns a function that says whether a click is meant for what is under it. When a record disappears from a list, the
 * next one moves to its place: a quick second click would change a record that the user has not seen there.
 */
export function useIsMeant<T>(shown: T, isSame: (before: T, now: T) => boolean = Object.is) {
  const last = useRef({ shown, changedAt: Number.NEGATIVE_INFINITY })
  // A click can arrive before `useEffect` runs.
  useLayoutEffect(() => {
    const { shown: before, changedAt } = last.current
    last.current = { shown, changedAt: isSame(before, shown) ? changedAt : performance.now() }
  }, [shown, isSame])
  const [isMeant] = useState(() => () => performance.now() - last.current.changedAt > DOUBLE_CLICK)
  return isMeant
}
