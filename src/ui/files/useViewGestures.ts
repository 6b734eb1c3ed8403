import { type RefObject, useEffect } from 'react'
import { useLatest } from '../../lib/useLatest.ts'

export type Point = readonly [x: number, y: number]

/** Something that lies larger or smaller in a box that scrolls. */
interface Zoomable {
  scale: () => number
  /** What lies under the given point of the window stays there. */
  zoomTo: (scale: number, origin?: Point) => void
}

const SLOW_WHEEL = 450
/** In ms: what comes sooner belongs to the same turn of the wheel. */
const PAUSE = 300

/** Two fingers, on the screen or a touchpad, or the wheel with the control key zoom; the mouse drags the page about. */
export function useViewGestures(box: RefObject<HTMLElement | null>, zoomable: Zoomable) {
  const latest = useLatest(zoomable)
  useEffect(() => {
    const element = box.current!
    const ending = new AbortController()
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      listener: (event: HTMLElementEventMap[Name]) => void,
    ) => element.addEventListener(name, listener, { passive: false, signal: ending.signal })

    // What the turn has come to: the view rounds its scale, and would swallow many small steps.
    let turn = { scale: 1, until: 0 }
    on('wheel', (event) => {
      if (!event.ctrlKey) return
      // Else the browser makes the whole page larger.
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
      // Text is there to be chosen, and scroll bars have their own way.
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
