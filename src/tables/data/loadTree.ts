import type { GridRow, RowIds, TableRecord } from '../grid/types.ts'
import { type GroupSource, loadGroupPage } from './groupPages.ts'
import { type GroupPage, type GroupValue, loadedPages, mergeGroupPage, placePage } from './groupTree.ts'

/** Rows beyond those in sight that are loaded, too. */
const AHEAD = 30

/** Fills the tree of a grouped list page by page, beginning with its top; every new tree goes to `onChange`. */
export function loadTree(source: GroupSource, onChange: (tree: TableRecord[]) => void) {
  const { pageSize, groupBy } = source
  let tree: TableRecord[] = []
  let isLoading = false
  let reloads = 0
  let isReloading = false
  let stopped = false

  const show = (next: TableRecord[]) => {
    if (stopped) return
    tree = next
    onChange(tree)
  }

  const load = async (path: GroupValue[], offset: number): Promise<void> => {
    if (isLoading || isReloading) return
    isLoading = true
    const start = Math.floor(offset / pageSize) * pageSize
    const known = reloads
    let page: GroupPage
    try {
      page = await loadGroupPage(source, path, start)
    } finally {
      isLoading = false
    }
    // From before a change that was heard of meanwhile: it may be older than the tree.
    if (known !== reloads) return load(path, offset)
    show(mergeGroupPage(tree, path, start, page))
  }

  /** As many pages as a list had, and below its open groups the same again. */
  const reload = async (path: GroupValue[], before: TableRecord[], isOpen: (path: GroupValue[]) => boolean) => {
    const offsets = Array.from({ length: loadedPages(before, pageSize) }, (_, page) => page * pageSize)
    const pages = await Promise.all(
      offsets.map((offset) => loadGroupPage({ ...source, background: true }, path, offset)),
    )
    const items = await Promise.all(
      pages
        .flatMap(({ items }) => items)
        .map(async (row) => {
          const old = before.find((other) => other.isGrouped && other.meta.groupByVal === row.meta.groupByVal)
          if (path.length === groupBy.length || !old || !isOpen(row.meta.path)) return row
          const subRows: TableRecord[] = await reload(row.meta.path, old.subRows, isOpen)
          return subRows.length > 0 ? { ...row, subRows } : row
        }),
    )
    return placePage([], path, 0, { items, total: pages.at(-1)?.total ?? 0 })
  }

  return {
    start: () => load([], 0),
    /** Loads the first placeholder in or near sight; the row itself says where it stands. */
    async visible(firstIndex: number, lastIndex: number, rows: GridRow[]) {
      const near = rows.slice(Math.max(0, firstIndex - AHEAD), lastIndex + AHEAD)
      const row = near.find(({ original }) => original.skeleton)
      if (row) await load(row.original.meta?.path ?? [], row.index)
    },
    async refetch(expanded: RowIds) {
      const turn = ++reloads
      if (tree.length === 0) return load([], 0)
      isReloading = true
      try {
        const next = await reload([], tree, (path) => !!expanded[path.join('.')])
        if (turn === reloads) show(next)
      } finally {
        if (turn === reloads) isReloading = false
      }
    },
    stop() {
      stopped = true
    },
  }
}
