import { useCallback, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'

/** A function that takes the row's element and gives what is to be called when it goes. */
export type Measure = (row: string, element: HTMLElement) => () => void

/** The heights of rows that are as high as their text. What was never drawn has the estimated one. */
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
      // Before the browser draws the rows one over the other.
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
