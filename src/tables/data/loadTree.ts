import { type RecordKeys, showsAny } from '../../data/containedRecords.ts'
import { askLater } from '../../data/events.tsx'
import { AHEAD } from '../../data/pagedList.ts'
import type { TableRecord } from '../columns.ts'
import type { GridRow } from '../grid/types.ts'
import { type GroupSource, loadGroupPage } from './groupPages.ts'
import { type GroupValue, mergeGroupPage } from './groupTree.ts'

/** The position of a page: the path of its group and the index of its first row. */
interface Place {
  path: GroupValue[]
  offset: number
}
const top: Place = { path: [], offset: 0 }
const keyOf = ({ path, offset }: Place) => JSON.stringify([path, offset])

/**
 * Loads the tree of a grouped list page by page and passes each new tree to `onChange`. Only visible pages are loaded,
 * and reloaded after a change; the others are reloaded when they come into view.
 */
export function loadTree(source: GroupSource, onChange: (tree: TableRecord[]) => void) {
  const { pageSize } = source
  let tree: TableRecord[] = []
  /** The rows in and near the visible area at the last render. */
  let sight: GridRow[] = []
  /** All rows, as they were drawn last. */
  let drawn: GridRow[] = []
  /** The loaded pages that are up to date. */
  const fresh = new Set<string>()
  let changes = 0
  let running: Promise<void> | undefined
  let isStopped = false

  const placeOf = ({ isGrouped, meta }: TableRecord, index: number): Place => ({
    path: isGrouped ? meta.path.slice(0, -1) : meta.path,
    offset: Math.floor(index / pageSize) * pageSize,
  })
  const wanted = (): Place[] => {
    const places = new Map(
      sight.map(({ original, index }) => {
        const place = placeOf(original, index)
        return [keyOf(place), place]
      }),
    )
    return [...places].flatMap(([key, place]) => (fresh.has(key) ? [] : [place]))
  }

  const loadPages = async (places: Place[], background?: boolean) => {
    const known = changes
    const pages = await Promise.all(
      places.map(({ path, offset }) => loadGroupPage({ ...source, background }, path, offset)),
    )
    if (isStopped) return
    // Pages of groups come before the pages of their rows, because a page needs its group.
    places.forEach((place, index) => {
      tree = mergeGroupPage(tree, place.path, place.offset, pages[index]!)
      // A page requested before a change is shown, but stays outdated and is requested again.
      if (known === changes) fresh.add(keyOf(place))
    })
    onChange(tree)
  }
  /**
   * Runs one load at a time. Pages requested meanwhile are dropped: the grid reports its visible rows again after each
   * new tree.
   */
  const load = (places: Place[], background?: boolean) => {
    running ??= loadPages(places, background).finally(() => {
      running = undefined
    })
    return running
  }
  let retrying: ReturnType<typeof setTimeout> | undefined
  const loadSight = async (background?: boolean) => {
    clearTimeout(retrying)
    const places = wanted()
    try {
      if (places.length) await load(places, background)
    } catch (error) {
      // Retries after a delay. Scrolling retries at once.
      if (!isStopped) retrying = askLater(error, () => void loadSight(true).catch(() => {}))
      throw error
    }
  }
  const renewSight = async () => {
    changes++
    await running?.catch(() => {})
    const places = tree.length ? wanted() : [top]
    if (places.length) await load(places, true)
  }
  const outdate = (rows: TableRecord[], records: RecordKeys) => {
    rows.forEach(({ subRows, ...row }, index) => {
      if (showsAny(row, records)) fresh.delete(keyOf(placeOf(row, index)))
      if (subRows) outdate(subRows, records)
    })
  }

  return {
    start: () => load([top]),
    visible(firstIndex: number, lastIndex: number, rows = drawn) {
      drawn = rows
      sight = rows.slice(Math.max(0, firstIndex - AHEAD), lastIndex + AHEAD)
      return loadSight()
    },
    refetch() {
      fresh.clear()
      return renewSight()
    },
    /** Reloads the visible pages that show one of these changed linked records. */
    renew(records: RecordKeys) {
      outdate(tree, records)
      return renewSight()
    },
    stop() {
      isStopped = true
      clearTimeout(retrying)
    },
  }
}
