import { type RefObject, useLayoutEffect } from 'react'

/** Marks a scrolling element while something lies beyond its left or right edge. */
export function useScrollEdges(scroller: RefObject<HTMLElement | null>, contentWidth: number) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another width of the content moves the edges
  useLayoutEffect(() => {
    const element = scroller.current!
    const mark = () => {
      const { scrollLeft, clientWidth, scrollWidth } = element
      element.toggleAttribute('data-beyond-left', scrollLeft > 0)
      element.toggleAttribute('data-beyond-right', scrollLeft + clientWidth < scrollWidth)
    }
    mark()
    const observer = new ResizeObserver(mark)
    observer.observe(element)
    element.addEventListener('scroll', mark, { passive: true })
    return () => {
      observer.disconnect()
      element.removeEventListener('scroll', mark)
    }
  }, [scroller, contentWidth])
}
