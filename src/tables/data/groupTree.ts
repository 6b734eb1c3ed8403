import type { TableRecord } from '../columns.ts'

export type GroupValue = string | null

/** A page of the rows in one group, or of the top level. */
export interface GroupPage {
  items: TableRecord[]
  /** The number of rows that the server has at this place. */
  total: number
}

/** Stands for a row that is not loaded yet. The grid requests it when it comes into view. */
const placeholder = (path: GroupValue[]): TableRecord => ({ skeleton: true, meta: { path } })
export const placeholders = (count: number, path: GroupValue[]) =>
  Array.from({ length: Math.max(0, count) }, () => placeholder(path))

/**
 * Puts a page into the rows at a path. Adds at most two placeholders, so that the end of the list comes into view soon.
 */
export function placePage(
  rows: TableRecord[],
  path: GroupValue[],
  offset: number,
  { items, total }: GroupPage,
): TableRecord[] {
  const placed = [...rows, ...placeholders(offset - rows.length, path)]
  placed.splice(offset, items.length, ...withKnownRows(items, rows))
  const known = placed.slice(0, total)
  return [...known, ...placeholders(Math.min(total - known.length, 2), path)]
}

/** A group that is loaded again keeps its rows. */
function withKnownRows(items: TableRecord[], before: TableRecord[]) {
  const known = new Map(before.flatMap((row) => (row.isGrouped ? [[row.meta.groupByVal, row.subRows]] : [])))
  return items.map((row) => {
    const subRows = row.isGrouped && known.get(row.meta.groupByVal)
    return subRows ? { ...row, subRows } : row
  })
}

/** Returns a new tree that contains the page. */
export function mergeGroupPage(
  tree: TableRecord[],
  path: GroupValue[],
  offset: number,
  page: GroupPage,
  depth = 0,
): TableRecord[] {
  if (depth === path.length) return placePage(tree, path, offset, page)
  return tree.map((row) =>
    row.isGrouped && row.meta.groupByVal === path[depth]
      ? { ...row, subRows: mergeGroupPage(row.subRows, path, offset, page, depth + 1) }
      : row,
  )
}
