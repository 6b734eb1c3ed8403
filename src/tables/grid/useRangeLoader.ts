import { useCallback, useEffect, useRef } from 'react'
import { useLatest } from '../../lib/useLatest.ts'

interface RangeLoaderOptions {
  count: number
  /** Changes with the rows; what has been asked for is then forgotten and the visible rows are looked at again. */
  rows: unknown
  isLoaded: (index: number) => boolean
  /** Its failures are told by whoever loads; the rows are asked for again when somebody scrolls. */
  load: (startIndex: number, stopIndex: number) => unknown
  threshold?: number
  minimumBatchSize?: number
  delay?: number
}

/**
 * Asks for the rows that are missing around the visible ones: at once when the list stood still, and as soon as it does
 * again while somebody rushes through it.
 */
export function useRangeLoader(options: RangeLoaderOptions) {
  const latest = useLatest(options)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const asked = useRef('')
  const visible = useRef<[first: number, last: number]>(undefined)
  const moved = useRef(0)

  const look = useCallback(() => {
    if (!visible.current) return
    const { count, isLoaded, delay = 80, threshold = 30, minimumBatchSize = 100 } = latest.current
    const ranges = missingRanges(visible.current, { count, isLoaded, threshold, minimumBatchSize })
    const wish = JSON.stringify(ranges)
    if (!ranges.length || wish === asked.current) return
    asked.current = wish
    clearTimeout(timer.current)
    const isMoving = Date.now() - moved.current < delay
    const ask = () => {
      const forget = () => {
        asked.current = ''
      }
      for (const [start, stop] of ranges) Promise.resolve(latest.current.load(start, stop)).then(forget, forget)
    }
    if (isMoving) timer.current = setTimeout(ask, delay)
    else ask()
  }, [latest])

  const { rows, count } = options
  // biome-ignore lint/correctness/useExhaustiveDependencies: new rows are the reason to look again
  useEffect(() => {
    asked.current = ''
    look()
  }, [rows, count, look])
  useEffect(() => () => clearTimeout(timer.current), [])

  return useCallback(
    (first: number, last: number) => {
      visible.current = [first, last]
      look()
      moved.current = Date.now()
    },
    [look],
  )
}

type Range = [start: number, stop: number]

export function missingRanges(
  [first, last]: Range,
  {
    count,
    isLoaded,
    threshold,
    minimumBatchSize,
  }: Required<Pick<RangeLoaderOptions, 'count' | 'isLoaded' | 'threshold' | 'minimumBatchSize'>>,
): Range[] {
  const ranges: Range[] = []
  const stop = Math.min(count - 1, last + threshold)
  for (let index = Math.max(0, first - threshold); index <= stop; index++) {
    if (isLoaded(index)) continue
    const open = ranges.at(-1)
    if (open?.[1] === index - 1) open[1] = index
    else ranges.push([index, index])
  }
  const size = ([start, end]: Range) => end - start + 1
  const tail = ranges.at(-1)
  if (tail?.[1] === stop)
    while (size(tail) < minimumBatchSize && tail[1] + 1 < count && !isLoaded(tail[1] + 1)) tail[1]++
  const head = ranges[0]
  if (head) while (size(head) < minimumBatchSize && head[0] > 0 && !isLoaded(head[0] - 1)) head[0]--
  return ranges
}
