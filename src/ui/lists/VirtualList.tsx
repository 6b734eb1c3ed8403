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
  /**
   * Scrolls until the item is visible. The `scroll-padding` of the scrolling element reserves space for a sticky header
   * and footer.
   */
  scrollToItem: (index: number) => void
}

interface Props {
  ref?: Ref<VirtualListHandle>
  /** The scrolling element. It can also contain a header and other content. */
  scroller: HTMLElement | null
  count: number
  /** A new function resets all heights. */
  itemHeight: number | ((index: number) => number)
  /** With keys, items keep their elements when they move. */
  keyOf?: (index: number) => string
  /** Draws all items. */
  isWhole?: boolean
  /** An item that stays mounted while it is not visible, because the user is editing it or must find it. */
  pinned?: number
  onRange: (first: number, last: number) => void
  /** Draws an item. A new function redraws all visible items. */
  children: (index: number) => ReactNode
}

/** Draws only the visible items. While the user scrolls, it also draws those that the next frame will probably show. */
export function VirtualList({ ref, scroller, count, itemHeight, keyOf, isWhole, pinned, onRange, children }: Props) {
  const element = useRef<HTMLDivElement>(null)
  // Assumes the height of the window until the real one is measured, so that the list is only drawn once.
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

  /** The item to which `scrollToItem` has scrolled. A press ends this, because it can resize an item above. */
  const target = useRef(-1)
  // Keeps the visible items in place when the items above them change their height, for example when a phone is turned.
  // The target counts first, because visible items above it may be measured only after the list has scrolled.
  const before = useRef({ topOf, first, last })
  useLayoutEffect(() => {
    const seen = before.current
    const index = target.current >= seen.first && target.current <= seen.last ? target.current : seen.first
    const moved = topOf(index) - seen.topOf(index)
    // The browser may have scrolled already, because the list has become shorter.
    if (moved && top > 0 && scroller && element.current)
      scroller.scrollBy({ top: top + moved - topWithin(scroller, element.current), behavior: 'instant' })
    before.current = { topOf, first, last }
  }, [scroller, topOf, first, last, top])

  useEffect(() => {
    if (!scroller) return
    const look = () => {
      // The list is hidden while Suspense waits for something beside it.
      if (!element.current) return
      const top = topWithin(scroller, element.current)
      setView((before) => ({ top, height: scroller.clientHeight, step: top - before.top }))
    }
    // Draws synchronously in the scroll event. Otherwise the new area would be blank for a frame.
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
        target.current = index
        if (!scroller || !element.current) return
        const { scrollPaddingTop, scrollPaddingBottom } = getComputedStyle(scroller)
        const edge = topWithin(scroller, element.current)
        const above = edge + (Number.parseFloat(scrollPaddingTop) || 0)
        const below = edge + scroller.clientHeight - (Number.parseFloat(scrollPaddingBottom) || 0)
        if (topOf(index) < above) scroller.scrollTop += topOf(index) - above
        else if (topOf(index + 1) > below) scroller.scrollTop += topOf(index + 1) - below
      },
    }),
    [scroller, topOf],
  )
  return (
    <div
      ref={element}
      role="presentation"
      className={css.list}
      style={{ height: topOf(count) }}
      onPointerDown={() => {
        target.current = -1
      }}
    >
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

/** How far the list is scrolled beyond the upper edge of the scrolling element. */
const topWithin = (scroller: HTMLElement, list: HTMLElement) =>
  scroller.getBoundingClientRect().top - list.getBoundingClientRect().top

const everything = { top: 0, height: Number.POSITIVE_INFINITY, step: 0 }

/** How many pixels are always drawn beyond each edge: one step of the mouse wheel. */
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

/** Computes the position of each item, and the item at a position. */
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
