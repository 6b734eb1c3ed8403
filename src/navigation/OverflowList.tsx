import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useResizeObserver } from '../ui/look/useResizeObserver.ts'
import css from './OverflowList.module.css'

interface Props<Item> {
  items: readonly Item[]
  visibleItemRenderer: (item: Item, index: number) => ReactNode
  /** Gets what does not fit, for example to put it into a menu. */
  overflowRenderer: (items: readonly Item[]) => ReactNode
  alwaysRenderOverflow?: boolean
  className?: string
}

/** One line of items; those at its end for which there is no room are handed to the overflow. */
export function OverflowList<Item>({
  items,
  visibleItemRenderer,
  overflowRenderer,
  alwaysRenderOverflow,
  className = '',
}: Props<Item>) {
  const row = useRef<HTMLDivElement>(null)
  const spacer = useRef<HTMLSpanElement>(null)
  const [width, setWidth] = useState(0)
  const [shown, setShown] = useState({ items, count: items.length, width })
  // New items and a wider row start with everything.
  if (shown.items !== items || width > shown.width) setShown({ items, count: items.length, width })
  else if (width < shown.width) setShown({ ...shown, width })

  // The spacer is the first to shrink: without it the line is too long. Before the browser paints, one item after the other goes.
  useLayoutEffect(() => {
    const isFull = spacer.current!.getBoundingClientRect().width < 0.9
    if (isFull && shown.count > 0) setShown({ ...shown, count: shown.count - 1 })
  }, [shown])
  useResizeObserver(row, ({ contentRect }) => setWidth(contentRect.width))

  const overflow = items.slice(shown.count)
  return (
    <div ref={row} className={`${css.row} ${className}`}>
      {items.slice(0, shown.count).map(visibleItemRenderer)}
      {(overflow.length > 0 || alwaysRenderOverflow) && overflowRenderer(overflow)}
      <span ref={spacer} className={css.spacer} />
    </div>
  )
}
