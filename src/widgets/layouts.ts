import type { GridLayoutItem, GridLayouts } from '../core/settings/catalogue.ts'

/** The width classes of the grid. Each has its own layout. */
export type GridWidth = keyof GridLayouts

const GRID_WIDTHS: readonly GridWidth[] = ['lg', 'md', 'sm', 'xs', 'xxs']
const MIN_HEIGHT = 3

/** Skips unreadable items, because another version may have written them. */
const itemsOf = (layouts: Partial<GridLayouts> | undefined, width: GridWidth): readonly GridLayoutItem[] => {
  const items: unknown = layouts?.[width]
  return Array.isArray(items) ? items.filter((item) => typeof item?.i === 'string') : []
}

const atEveryWidth = (
  layouts: Partial<GridLayouts> | undefined,
  change: (items: readonly GridLayoutItem[], width: GridWidth) => GridLayoutItem[],
) => Object.fromEntries(GRID_WIDTHS.map((width) => [width, change(itemsOf(layouts, width), width)])) as GridLayouts

const bottomOf = (items: readonly GridLayoutItem[]) => Math.max(0, ...items.map(({ y, h }) => (y ?? 0) + (h ?? 1)))

type Place = Pick<GridLayoutItem, 'x' | 'w'> & Partial<GridLayoutItem>

/** Adds widgets below all others, unless they already have a position. */
export const withWidgets = (
  layouts: Partial<GridLayouts> | undefined,
  ids: readonly string[],
  place: (width: GridWidth, index: number, id: string) => Place = () => ({ x: 0, w: 4 }),
) =>
  atEveryWidth(layouts, (items, width) => {
    const placed = new Set(items.map(({ i }) => i))
    const y = bottomOf(items)
    const added = ids.flatMap((i, index) =>
      placed.has(i) ? [] : { i, y, h: MIN_HEIGHT, minW: 2, ...place(width, index, i) },
    )
    return [...items, ...added]
  })

/** The position of a widget at the greatest width where it has one. */
export const positionOf = (layouts: Partial<GridLayouts> | undefined, id: string) =>
  GRID_WIDTHS.flatMap((width) => itemsOf(layouts, width)).find(({ i }) => i === id)

export const withoutWidgets = (layouts: Partial<GridLayouts> | undefined, ids: readonly string[]) =>
  atEveryWidth(layouts, (items) => items.filter(({ i }) => !ids.includes(i)))
export const onlyWidgets = (layouts: Partial<GridLayouts> | undefined, ids: readonly string[]) =>
  atEveryWidth(layouts, (items) => items.filter(({ i }) => ids.includes(i)))

export const joinedLayouts = (one: Partial<GridLayouts> | undefined, other: Partial<GridLayouts> | undefined) =>
  atEveryWidth(one, (items, width) => [...items, ...itemsOf(other, width)])

/** Converts a layout for the grid: a collapsed widget has a height of one row, an open one at least the minimum. */
export const shownLayouts = (layouts: Partial<GridLayouts> | undefined, isCollapsed: (id: string) => boolean) =>
  atEveryWidth(layouts, (items) =>
    items.map((item) => {
      // Older layouts store no position for widgets at the bottom.
      const y = item.y ?? bottomOf(items)
      if (isCollapsed(item.i)) return { ...item, y, h: 1, minH: 1, isResizable: false }
      return { ...item, y, h: item.h > 1 ? item.h : (item.minH ?? MIN_HEIGHT) }
    }),
  )

/** Stores the user's changes for one width. Collapsed widgets keep their full height, hidden ones their position. */
export function arranged(
  layouts: Partial<GridLayouts> | undefined,
  at: GridWidth,
  moved: readonly GridLayoutItem[],
  isCollapsed: (id: string) => boolean,
) {
  return atEveryWidth(layouts, (items, width) => {
    if (width !== at) return [...items]
    const before = new Map(items.map((item) => [item.i, item]))
    const placed = moved.map(({ i, x, y, w, h }) => {
      const old = before.get(i)
      return { ...old, i, x, y, w, h: isCollapsed(i) ? (old?.h ?? MIN_HEIGHT) : h }
    })
    const ids = new Set(placed.map(({ i }) => i))
    return [...placed, ...items.filter(({ i }) => !ids.has(i))]
  })
}

/** The number of records that fit into a card with this height. */
export const recordsIn = (height: number) => Math.max(1, 2 * (height - 1))

/** The widget whose records are under the middle of the dragged widget's header. */
export function widgetBelow(items: readonly GridLayoutItem[], dragged: GridLayoutItem) {
  const middle = dragged.x + dragged.w / 2
  return items.find(
    ({ i, x, y, w, h }) => i !== dragged.i && y < dragged.y && dragged.y < y + h && x <= middle && middle < x + w,
  )
}
