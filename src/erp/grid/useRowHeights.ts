import { useCallback, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'

/** Observes the row's element and returns a function that stops observing it. */
export type Measure = (row: string, element: HTMLElement) => () => void

/** Measures the heights of rows. Rows that were never drawn have the estimated height. */
export function useRowHeights(estimated: number) {
  const [heights, setHeights] = useState<ReadonlyMap<string, number>>(new Map())
  const [{ observer, measure }] = useState(() => {
    const names = new WeakMap<Element, string>()
    const observer = new ResizeObserver((entries) => {
      const news = entries.flatMap(({ target, borderBoxSize: [size] }) =>
        size?.blockSize ? [[names.get(target)!, size.blockSize] as const] : [],
      )
      const add = (old: ReadonlyMap<string, number>) =>
        news.every(([row, height]) => old.get(row) === height) ? old : new Map([...old, ...news])
      // Synchronous, because otherwise the browser paints one frame with overlapping rows.
      flushSync(() => setHeights(add))
    })
    const measure: Measure = (row, element) => {
      names.set(element, row)
      observer.observe(element)
      return () => observer.unobserve(element)
    }
    return { observer, measure }
  })
  useEffect(() => () => observer.disconnect(), [observer])
  return { measure, heightOf: useCallback((row: string) => heights.get(row) ?? estimated, [heights, estimated]) }
}
