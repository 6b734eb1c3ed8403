import {
  memo,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import css from './VirtualList.module.css'

export interface VirtualListHandle {
  /** Scrolls just far enough; the scrolling element's scroll-padding leaves room for a header and a footer that stay. */
  scrollToItem: (index: number) => void
}

interface Props {
  ref?: Ref<VirtualListHandle>
  /** The element that scrolls; a header and other content may stand in it, too. */
  scroller: HTMLElement | null
  count: number
  /** A new function makes the list forget all heights. */
  itemHeight: number | ((index: number) => number)
  /** Items with names of their own keep their elements when they move; their heights may become known only when drawn. */
  keyOf?: (index: number) => string
  /** Every item is drawn. */
  isWhole?: boolean
  /** Stays drawn when it is out of sight: somebody is typing in it. */
  pinned?: number
  onRange: (first: number, last: number) => void
  /** Draws one item; a new function draws all visible ones again. */
  children: (index: number) => ReactNode
}

/** Draws the items in sight, and on the way of whoever scrolls as many more as he covers until the next picture. */
export function VirtualList({ ref, scroller, count, itemHeight, keyOf, isWhole, pinned, onRange, children }: Props) {
  const element = useRef<HTMLDivElement>(null)
  // Until the room is measured the list counts with the whole window: drawing twice would take longer.
  const [view, setView] = useState({ top: 0, height: window.innerHeight, step: 0 })
  const { topOf, indexAt } = useMemo(() => placesOf(count, itemHeight), [count, itemHeight])

  const { top, height, step } = isWhole ? everything : view
  const [first, last] = [indexAt(top), indexAt(top + height - 1)]
  const ahead = Math.min(Math.abs(step) * 1.5, 2 * height)
  const start = indexAt(top - SPARE - (step < 0 ? ahead : 0))
  const end = indexAt(top + height + SPARE + (step > 0 ? ahead : 0))
  const drawn = Array.from({ length: count && end - start + 1 }, (_, place) => start + place)
  if (pinned !== undefined && pinned < count && (pinned < start || pinned > end))
    drawn.splice(pinned < start ? 0 : drawn.length, 0, pinned)

  // What is in sight stays where it is when something above it turns out higher than was thought.
  const seen = useRef({ first, top: topOf(first) })
  useLayoutEffect(() => {
    const moved = topOf(seen.current.first) - seen.current.top
    if (moved && keyOf && top > 0) scroller?.scrollBy({ top: moved, behavior: 'instant' })
    seen.current = { first, top: topOf(first) }
  }, [scroller, keyOf, topOf, first, top])

  useEffect(() => {
    if (!scroller) return
    const look = () => {
      // Hidden while something beside it is fetched.
      if (!element.current) return
      const top = scroller.getBoundingClientRect().top - element.current.getBoundingClientRect().top
      setView((before) => ({ top, height: scroller.clientHeight, step: top - before.top }))
    }
    // Before the browser draws the new place, not after it: else it would be white.
    const follow = () => flushSync(look)
    scroller.addEventListener('scroll', follow, { passive: true })
    const size = new ResizeObserver(look)
    size.observe(scroller)
    return () => {
      scroller.removeEventListener('scroll', follow)
      size.disconnect()
    }
  }, [scroller])
  const report = useEffectEvent(onRange)
  useEffect(() => {
    if (count) report(first, last)
  }, [first, last, count])

  useImperativeHandle(
    ref,
    () => ({
      scrollToItem(index) {
        if (!scroller || !element.current) return
        const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(scroller)
        const edge = scroller.getBoundingClientRect().top - element.current.getBoundingClientRect().top
        const above = edge + (Number.parseFloat(scrollPaddingTop) || 0)
        const below = edge + scroller.clientHeight - (Number.parseFloat(scrollPaddingBottom) || 0)
        if (topOf(index) < above) scroller.scrollTop += topOf(index) - above
        else if (topOf(index + 1) > below) scroller.scrollTop += topOf(index + 1) - below
      },
    }),
    [scroller, topOf],
  )
  return (
    <div ref={element} role="presentation" className={css.list} style={{ height: topOf(count) }}>
      {drawn.map((index) => (
        <Item
          key={keyOf?.(index) ?? index}
          index={index}
          top={topOf(index)}
          height={topOf(index + 1) - topOf(index)}
          draw={children}
        />
      ))}
    </div>
  )
}

const everything = { top: 0, height: Number.POSITIVE_INFINITY, step: 0 }

/** Pixels beyond either edge that are always drawn: a turn of the wheel. */
const SPARE = 200

interface ItemProps {
  index: number
  top: number
  height: number
  draw: Props['children']
}

const Item = memo(function Item({ index, top, height, draw }: ItemProps) {
  return (
    <div role="presentation" className={css.item} style={{ top, height }} data-index={index}>
      {draw(index)}
    </div>
  )
})

/** Where each item begins, and which one stands at a place. */
function placesOf(count: number, height: Props['itemHeight']) {
  const within = (index: number) => Math.max(0, Math.min(count - 1, index))
  if (typeof height === 'number')
    return { topOf: (index: number) => index * height, indexAt: (top: number) => within(Math.floor(top / height)) }
  const tops = new Float64Array(count + 1)
  for (let index = 0; index < count; index++) tops[index + 1] = tops[index]! + height(index)
  const indexAt = (top: number) => {
    let [low, high] = [0, count]
    while (low < high) {
      const middle = (low + high) >> 1
      if (tops[middle + 1]! <= top) low = middle + 1
      else high = middle
    }
    return within(low)
  }
  return { topOf: (index: number) => tops[index]!, indexAt }
}
