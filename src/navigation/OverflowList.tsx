import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useResizeObserver } from '../ui/look/useResizeObserver.ts'
import css from './OverflowList.module.css'

interface Props<Item> {
  items: readonly Item[]
  visibleItemRenderer: (item: Item, index: number) => ReactNode
  /** Renders the items that do not fit, for example in a menu. Also called if all fit. */
  overflowRenderer: (items: readonly Item[]) => ReactNode
  className?: string
}

/** A single line of items. Those that do not fit are passed to `overflowRenderer`. */
export function OverflowList<Item>({ items, visibleItemRenderer, overflowRenderer, className = '' }: Props<Item>) {
  const row = useRef<HTMLDivElement>(null)
  const spacer = useRef<HTMLSpanElement>(null)
  const [width, setWidth] = useState(0)
  const [shown, setShown] = useState({ items, count: items.length, width })
  // New items or more width: start with all items again.
  if (shown.items !== items || width > shown.width) setShown({ items, count: items.length, width })
  else if (width < shown.width) setShown({ ...shown, width })

  // The spacer shrinks first, so the line is too long if it has no width. Then this removes one item after another
  // before the browser paints.
  useLayoutEffect(() => {
    const isFull = spacer.current!.getBoundingClientRect().width < 0.9
    if (isFull && shown.count > 0) setShown({ ...shown, count: shown.count - 1 })
  }, [shown])
  useResizeObserver(row, ({ contentRect }) => setWidth(contentRect.width))

  return (
    <div ref={row} className={`${css.row} ${className}`}>
      {items.slice(0, shown.count).map(visibleItemRenderer)}
      {overflowRenderer(items.slice(shown.count))}
      <span ref={spacer} className={css.spacer} />
    </div>
  )
}
