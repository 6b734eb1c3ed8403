import type { GridLayoutItem, GridLayouts } from '../core/settings/catalogue.ts'

/** How wide the grid is; each width has an arrangement of its own. */
export type GridWidth = keyof GridLayouts

const GRID_WIDTHS: readonly GridWidth[] = ['lg', 'md', 'sm', 'xs', 'xxs']
const MIN_HEIGHT = 3

/** Arrangements come from the server, perhaps of another year: what is no item is left out. */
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

/** Puts widgets below all others, unless they have a place already. */
export const withWidgets = (
  layouts: Partial<GridLayouts> | undefined,
  ids: readonly string[],
  place: (width: GridWidth, index: number) => Place = () => ({ x: 0, w: 4 }),
) =>
  atEveryWidth(layouts, (items, width) => {
    const placed = new Set(items.map(({ i }) => i))
    const y = bottomOf(items)
    const added = ids.flatMap((i, index) =>
      placed.has(i) ? [] : { i, y, h: MIN_HEIGHT, minW: 2, ...place(width, index) },
    )
    return [...items, ...added]
  })

export const withoutWidgets = (layouts: Partial<GridLayouts> | undefined, ids: readonly string[]) =>
  atEveryWidth(layouts, (items) => items.filter(({ i }) => !ids.includes(i)))
export const onlyWidgets = (layouts: Partial<GridLayouts> | undefined, ids: readonly string[]) =>
  atEveryWidth(layouts, (items) => items.filter(({ i }) => ids.includes(i)))

/** Puts two arrangements together. */
export const joinedLayouts = (one: Partial<GridLayouts> | undefined, other: Partial<GridLayouts> | undefined) =>
  atEveryWidth(one, (items, width) => [...items, ...itemsOf(other, width)])

/** As the grid draws it: a collapsed widget is one row high, and an open one never. */
export const shownLayouts = (layouts: Partial<GridLayouts> | undefined, isCollapsed: (id: string) => boolean) =>
  atEveryWidth(layouts, (items) =>
    items.map((item) => {
      // Older arrangements have no number for "at the bottom".
      const y = item.y ?? bottomOf(items)
      if (isCollapsed(item.i)) return { ...item, y, h: 1, minH: 1, isResizable: false }
      return { ...item, y, h: item.h > 1 ? item.h : (item.minH ?? MIN_HEIGHT) }
    }),
  )

/** What somebody has arranged at one width. Collapsed widgets keep the height they had, hidden ones their place. */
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

/** A card h rows high has room for so many records. */
export const recordsIn = (height: number) => Math.max(1, 2 * (height - 1))

/**
 * The widget into which a carried one would go: its head takes the other's place, its records take it in. `items` are
 * as they stood when it was taken up.
 */
export const widgetBelow = (items: readonly GridLayoutItem[], carried: GridLayoutItem) =>
  items.find(({ i, x, y, w, h }) => {
    const shared = Math.min(x + w, carried.x + carried.w) - Math.max(x, carried.x)
    return i !== carried.i && carried.y > y && carried.y < y + h && shared > Math.min(w, carried.w) / 2
  })
