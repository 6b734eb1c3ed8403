import { type ReactNode, useMemo } from 'react'
import GridLayout, { useContainerWidth } from 'react-grid-layout'
import 'react-grid-layout/css/styles.css'
import type { GridLayoutItem, GridLayouts } from '../core/settings/catalogue.ts'
import { useRemToPx } from '../lib/dom.ts'
import { arranged, type GridWidth, shownLayouts } from './layouts.ts'
import './widgetGrid.css'

/** In pixels: from this width on. */
const from: Record<GridWidth, number> = { lg: 1200, md: 996, sm: 768, xs: 480, xxs: 0 }
const drag = { enabled: true, handle: '.drag-handle', cancel: 'a, button', threshold: 3 }

interface Props {
  layouts: Partial<GridLayouts>
  /** A constant or remembered. */
  isCollapsed: (id: string) => boolean
  /** A widget was moved or made larger; `items` are the ones in sight. */
  onArrange: (layouts: GridLayouts, items: readonly GridLayoutItem[]) => void
  onDragStart?: (id: string) => void
  /** True when the widget has found another place than one in the grid. */
  onDrop?: (id: string, event: Event) => boolean
  /** One widget; the item tells how high it is. */
  children: (item: GridLayoutItem) => ReactNode
}

/** Widgets that people arrange: they carry them by the title and pull at the corner. */
export function ResponsiveWidgetGrid({ layouts, isCollapsed, onArrange, onDragStart, onDrop, children }: Props) {
  const { width, containerRef, mounted } = useContainerWidth()
  const gap = useRemToPx(1)
  const at = (Object.keys(from) as GridWidth[]).find((name) => width >= from[name]) ?? 'xxs'
  const items = useMemo(() => shownLayouts(layouts, isCollapsed)[at], [layouts, isCollapsed, at])
  const arrange = (items: readonly GridLayoutItem[]) => onArrange(arranged(layouts, at, items, isCollapsed), items)
  return (
    <div ref={containerRef} className="widget-grid">
      {mounted && (
        <GridLayout
          width={width}
          layout={items}
          gridConfig={{ cols: 12, rowHeight: 3 * gap, margin: [gap, gap] }}
          dragConfig={drag}
          onDragStart={(_, item) => item && onDragStart?.(item.i)}
          onDragStop={(items, _, item, _placeholder, event) => {
            if (!item || !onDrop?.(item.i, event)) arrange(items)
          }}
          onResizeStop={arrange}
        >
          {items.map((item) => (
            <div key={item.i} data-widget={item.i}>
              {children(item)}
            </div>
          ))}
        </GridLayout>
      )}
    </div>
  )
}
