import type { TableRecord } from '../grid/types.ts'

export type GroupValue = string | null

/** A page of the rows under one group, or of the top list. */
export interface GroupPage {
  items: TableRecord[]
  /** How many rows the server has there. */
  total: number
}

/** A row that stands for one that is still to come; the grid asks for it when it comes into view. */
const placeholder = (path: GroupValue[]): TableRecord => ({ skeleton: true, meta: { path } })
export const placeholders = (count: number, path: GroupValue[]) =>
  Array.from({ length: Math.max(0, count) }, () => placeholder(path))

/** Puts a page in its place in the list at a path. At most two placeholders follow, so that the end is soon in sight. */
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

/** A group that is loaded again keeps the rows below it. */
function withKnownRows(items: TableRecord[], before: TableRecord[]) {
  const known = new Map(before.flatMap((row) => (row.isGrouped ? [[row.meta.groupByVal, row.subRows]] : [])))
  return items.map((row) => {
    const subRows = row.isGrouped && known.get(row.meta.groupByVal)
    return subRows ? { ...row, subRows } : row
  })
}

/** The tree with a page in its place; the tree before stays as it was. */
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
