import { useLayoutEffect } from 'react'

/** Marks a scrolling element while it has more content beyond its left or right edge. */
export function useScrollEdges(scroller: HTMLElement | null, contentWidth: number) {
  useLayoutEffect(() => {
    if (!scroller) return
    const mark = () => {
      scroller.toggleAttribute('data-beyond-left', scroller.scrollLeft > 0)
      scroller.toggleAttribute('data-beyond-right', scroller.scrollLeft + scroller.clientWidth < contentWidth)
    }
    // The observer also reports the initial size after the first layout, so reading it does not force one.
    const observer = new ResizeObserver(mark)
    observer.observe(scroller)
    scroller.addEventListener('scroll', mark, { passive: true })
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scroll', mark)
    }
  }, [scroller, contentWidth])
}
