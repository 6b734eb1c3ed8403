import type { TableInstance, TableState } from './grid/types.ts'

/** The stored part of a list's state. Its filters and sort order are in the address. */
const kept = [
  'searchFilterText',
  'groupBy',
  'savedFilter',
  'selectedRowIds',
  'currentRow',
  'latestRow',
  'lastClick',
  'underPressSelect',
  'isTicking',
  'expanded',
] as const
type ListPlace = Pick<TableState, (typeof kept)[number]> & { top: number }

const NAME = 'listPlaces'
/** The number of stored lists. Few users go further back. */
const MOST = 30

const readPlaces = (): [entry: string, place: ListPlace][] => JSON.parse(sessionStorage.getItem(NAME) ?? '[]')

/** Returns the state of the list in an entry of the browser's history, by the key of the entry. */
export const listPlaceOf = (entry: string | undefined) => readPlaces().find(([key]) => key === entry)?.[1]

/** Stores the state of a list, so that Back restores it, even after a reload. */
export function keepPlace(entry: string, { state, screen }: TableInstance) {
  const top = screen.current?.top ?? 0
  const place = { ...Object.fromEntries(kept.map((name) => [name, state[name]])), top } as ListPlace
  const others = readPlaces().filter(([key]) => key !== entry)
  sessionStorage.setItem(NAME, JSON.stringify([...others, [entry, place]].slice(-MOST)))
}

/** Scrolls to the place as soon as there are rows. */
export function scrollBack(table: TableInstance, top: number) {
  const look = () => {
    if (!table.rows.length || !table.screen.current) return
    stop()
    table.screen.current.top = top
  }
  const stop = table.subscribe(look)
  return stop
}
