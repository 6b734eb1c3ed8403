import { useLayoutEffect } from 'react'

/** Marks a scrolling element while something lies beyond its left or right edge. */
export function useScrollEdges(scroller: HTMLElement | null, contentWidth: number) {
  useLayoutEffect(() => {
    if (!scroller) return
    const mark = () => {
      scroller.toggleAttribute('data-beyond-left', scroller.scrollLeft > 0)
      scroller.toggleAttribute('data-beyond-right', scroller.scrollLeft + scroller.clientWidth < contentWidth)
    }
    // It also reports the size at the start, once the browser has laid out the page anyway.
    const observer = new ResizeObserver(mark)
    observer.observe(scroller)
    scroller.addEventListener('scroll', mark, { passive: true })
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scroll', mark)
    }
  }, [scroller, contentWidth])
}
