import { keepPlace, placeOf } from '../ui/screens/keptPlaces.tsx'
import { loadPlaces } from './grid/loadPlaces.ts'
import type { TableInstance, TableScreen, TableState } from './grid/types.ts'

/** The stored part of a list's state. Its filters and sort order are in the address. */
const kept = [
  'searchFilterText',
  'groupBy',
  'selectedRowIds',
  'currentRow',
  'latestRow',
  'lastClick',
  'underPressSelect',
  'isTicking',
  'expanded',
] as const
type ListPlace = Pick<TableState, (typeof kept)[number]> & Pick<TableScreen, 'top' | 'lastRow'>

/** Returns the state of the list in an entry of the browser's history, by the key of the entry. */
export const listPlaceOf = (entry: string | undefined) => placeOf<ListPlace>(entry)

/** Stores the state of a list, so that Back restores it. */
export function keepListPlace(entry: string, { state, screen }: TableInstance) {
  const { top = 0, lastRow = 0 } = screen.current ?? {}
  keepPlace(entry, { ...Object.fromEntries(kept.map((name) => [name, state[name]])), top, lastRow })
}

/** Scrolls to the place as soon as there are rows. In groups, all rows above the place must be loaded first. */
export function scrollListBack(table: TableInstance, { top, lastRow }: Pick<ListPlace, 'top' | 'lastRow'>) {
  const { view } = table
  const look = async () => {
    const screen = table.screen.current
    if (!table.rows.length || !screen) return
    stop()
    const isWanted = () => table.view === view && table.screen.current?.top === 0
    if (view.groupBy.length > 0) await loadPlaces(table, () => (isWanted() ? [0, lastRow] : undefined))
    if (isWanted()) table.screen.current!.top = top
  }
  const stop = table.subscribe(() => void look())
}
