import { type ReactNode, useMemo, useRef, useState } from 'react'
import GridLayout, { type Compactor, type Layout, useContainerWidth, verticalCompactor } from 'react-grid-layout'
import 'react-grid-layout/css/styles.css'
import type { GridLayoutItem, GridLayouts } from '../core/settings/catalogue.ts'
import { useRemToPx } from '../lib/dom.ts'
import { useLatest } from '../lib/useLatest.ts'
import { arranged, type GridWidth, shownLayouts, widgetBelow } from './layouts.ts'
import './widgetGrid.css'

/** The minimum width of each layout, in pixels. */
const from: Record<GridWidth, number> = { lg: 1200, md: 996, sm: 768, xs: 480, xxs: 0 }
const drag = { enabled: true, handle: '.drag-handle', cancel: 'a, button', threshold: 3 }

interface Props {
  layouts: Partial<GridLayouts>
  /** Must be a constant or memoised. */
  isCollapsed: (id: string) => boolean
  /** Called after the user has moved or resized a widget. */
  onArrange: (layouts: GridLayouts) => void
  /** Whether a dragged widget can be dropped into another one. Without it, the others always move aside. */
  canJoin?: (carried: string, target: string) => boolean
  onJoin?: (carried: string, target: string) => void
  /** Renders a widget. The item contains its height. */
  children: (item: GridLayoutItem) => ReactNode
}

/** A grid of widgets that the user can move by their title and resize at the corner. */
export function ResponsiveWidgetGrid({ layouts, isCollapsed, onArrange, canJoin, onJoin, children }: Props) {
  const { width, containerRef, mounted } = useContainerWidth({ measureBeforeMount: true })
  const gap = useRemToPx(1)
  const at = (Object.keys(from) as GridWidth[]).find((name) => width >= from[name]) ?? 'xxs'
  const items = useMemo(() => shownLayouts(layouts, isCollapsed)[at], [layouts, isCollapsed, at])
  const arrange = (items: readonly GridLayoutItem[]) => onArrange(arranged(layouts, at, items, isCollapsed))
  const { compactor, carry, target, drop } = useJoining(canJoin)
  return (
    <div ref={containerRef} className="widget-grid">
      {mounted && (
        <GridLayout
          width={width}
          layout={items}
          gridConfig={{ cols: 12, rowHeight: 3 * gap, margin: [gap, gap] }}
          dragConfig={drag}
          compactor={compactor}
          onDragStart={(items, item) => item && carry(items, item.i)}
          onDragStop={(items, _, item) => {
            const target = drop()
            if (item && target) onJoin?.(item.i, target)
            else arrange(items)
          }}
          onResizeStop={arrange}
        >
          {items.map((item) => (
            <div key={item.i} data-widget={item.i} data-target={item.i === target || undefined}>
              {children(item)}
            </div>
          ))}
        </GridLayout>
      )}
    </div>
  )
}

/** While a widget is held over one that accepts it, all others keep their position. */
function useJoining(canJoin: Props['canJoin']) {
  const isAllowed = useLatest(canJoin)
  const carried = useRef<{ id: string; items: Layout; target?: string }>(undefined)
  const [target, setTarget] = useState<string>()
  const [compactor] = useState(
    (): Compactor => ({
      ...verticalCompactor,
      compact(layout, columns) {
        const { id, items = [] } = carried.current ?? {}
        const item = layout.find(({ i }) => i === id)
        const below = item && widgetBelow(items, item)?.i
        const target = below && isAllowed.current?.(item.i, below) ? below : undefined
        if (carried.current) {
          carried.current.target = target
          setTarget(target)
        }
        return target ? items.map((item) => ({ ...item })) : verticalCompactor.compact(layout, columns)
      },
    }),
  )
  return {
    compactor,
    target,
    carry: (items: Layout, id: string) => {
      carried.current = { id, items: items.map((item) => ({ ...item })) }
    },
    /** Ends the drag and returns the widget that it was dropped into. */
    drop: () => {
      const target = carried.current?.target
      carried.current = undefined
      setTarget(undefined)
      return target
    },
  }
}
