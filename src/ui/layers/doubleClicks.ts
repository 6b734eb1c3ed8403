import { useEffect } from 'react'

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
