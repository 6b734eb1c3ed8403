import { useEffect } from 'react'
import { hasTouchScreen } from '../../lib/dom.ts'

/** In ms: both taps of a double tap go to the same place. */
const DOUBLE_TAP = 300

const toolAt = (place: Element | null) => place?.closest<HTMLElement>('button, a') ?? null

/**
 * On laptops with a touch screen, some tools only appear below the mouse, and browsers also move it to every tap. Such a
 * tool does not receive the tap that shows it, but only the next one: the finger means what it has touched.
 */
export function useUnseenTools() {
  useEffect(() => {
    const stop = new AbortController()
    let touched: { place: Element; tool: HTMLElement | null; x: number; y: number } | undefined
    const touch = ({ pointerType, target, clientX: x, clientY: y }: PointerEvent) => {
      touched = undefined
      if (pointerType !== 'touch' || hasTouchScreen() || !(target instanceof Element)) return
      const tool = toolAt(target)
      touched = { place: target, tool: tool?.checkVisibility({ checkOpacity: true }) ? tool : null, x, y }
    }
    // Precedes the other events of a tap, for each of which browsers look for the target again.
    const move = () => {
      if (!touched) return
      const { place, tool, x, y } = touched
      touched = undefined
      const found = toolAt(document.elementFromPoint(x, y))
      if (!found || found === tool || !place.isConnected) return
      // The space between the tools has appeared with them.
      let part = found
      while (part.parentElement && !part.parentElement.contains(place)) part = part.parentElement
      part.style.pointerEvents = 'none'
      setTimeout(() => part.style.removeProperty('pointer-events'), DOUBLE_TAP)
    }
    document.addEventListener('pointerdown', touch, { capture: true, signal: stop.signal })
    document.addEventListener('mousemove', move, { capture: true, signal: stop.signal })
    return () => stop.abort()
  }, [])
}
