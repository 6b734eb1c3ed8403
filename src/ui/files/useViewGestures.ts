import { type RefObject, useEffect } from 'react'
import { useLatest } from '../../lib/useLatest.ts'

export type Point = readonly [x: number, y: number]

/** Zoomable content in a scrolling container. */
interface Zoomable {
  scale: () => number
  /** Keeps the content under the given point of the window in place. */
  zoomTo: (scale: number, origin?: Point) => void
}

const SLOW_WHEEL = 450
/** Wheel events within this time belong to the same gesture, in ms. */
const PAUSE = 300

/** Zooms with two fingers or with Ctrl and the wheel, and scrolls by dragging with the mouse. */
export function useViewGestures(box: RefObject<HTMLElement | null>, zoomable: Zoomable) {
  const latest = useLatest(zoomable)
  useEffect(() => {
    const element = box.current!
    const ending = new AbortController()
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      listener: (event: HTMLElementEventMap[Name]) => void,
    ) => element.addEventListener(name, listener, { passive: false, signal: ending.signal })

    // The exact scale during a gesture. The view rounds its scale, so small steps would be lost.
    let turn = { scale: 1, until: 0 }
    on('wheel', (event) => {
      if (!event.ctrlKey) return
      // Otherwise the browser zooms the whole page.
      event.preventDefault()
      const before = event.timeStamp < turn.until ? turn.scale : latest.current.scale()
      const factor = Math.exp(-Math.max(-100, Math.min(100, event.deltaY)) / SLOW_WHEEL)
      turn = { scale: before * factor, until: event.timeStamp + PAUSE }
      latest.current.zoomTo(turn.scale, [event.clientX, event.clientY])
    })

    let pinch: { scale: number; distance: number } | undefined
    const between = ([one, other]: TouchList) => ({
      distance: Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY),
      middle: [(one!.clientX + other!.clientX) / 2, (one!.clientY + other!.clientY) / 2] as const,
    })
    const begin = ({ touches }: TouchEvent) => {
      pinch = touches.length === 2 ? { scale: latest.current.scale(), distance: between(touches).distance } : undefined
    }
    on('touchstart', begin)
    on('touchend', begin)
    on('touchmove', (event) => {
      if (!pinch) return
      event.preventDefault()
      const { distance, middle } = between(event.touches)
      latest.current.zoomTo((pinch.scale * distance) / pinch.distance, middle)
    })

    on('pointerdown', (event) => {
      // Dragging must not prevent selecting text or using the scroll bars.
      const isTaken = (event.target as Element).closest('.textLayer span, a, button, input')
      const { left, top } = element.getBoundingClientRect()
      const isOnBar = event.clientX - left > element.clientWidth || event.clientY - top > element.clientHeight
      if (event.pointerType !== 'mouse' || event.button !== 0 || isTaken || isOnBar) return
      event.preventDefault()
      element.dataset.dragged = ''
      element.setPointerCapture(event.pointerId)
    })
    on('pointermove', ({ movementX, movementY }) => {
      if ('dragged' in element.dataset) element.scrollBy(-movementX, -movementY)
    })
    on('lostpointercapture', () => delete element.dataset.dragged)
    return () => ending.abort()
  }, [box, latest])
}
