import { storedList } from '../lib/storedList.ts'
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

const NAME = 'listPlaces'
/** The number of stored lists. Few users go further back. */
const MOST = 30

const readPlaces = () => storedList<[entry: string, place: ListPlace]>(sessionStorage, NAME) ?? []

/** Returns the state of the list in an entry of the browser's history, by the key of the entry. */
export const listPlaceOf = (entry: string | undefined) => readPlaces().find(([key]) => key === entry)?.[1]

/** Stores the state of a list, so that Back restores it, even after a reload. */
export function keepPlace(entry: string, { state, screen }: TableInstance) {
  const { top = 0, lastRow = 0 } = screen.current ?? {}
  const place = { ...Object.fromEntries(kept.map((name) => [name, state[name]])), top, lastRow } as ListPlace
  const others = readPlaces().filter(([key]) => key !== entry)
  sessionStorage.setItem(NAME, JSON.stringify([...others, [entry, place]].slice(-MOST)))
}

/** Clears all lists when the user signs out, because the next user could see what was searched. */
export const forgetPlaces = () => sessionStorage.removeItem(NAME)

const OWNER = 'listPlacesOwner'
/** Clears the lists of another user, who has signed out in another tab while this one showed another website. */
export function claimPlaces(user: string) {
  if (sessionStorage.getItem(OWNER) !== user) forgetPlaces()
  sessionStorage.setItem(OWNER, user)
}

/** Scrolls to the place as soon as there are rows. In groups, all rows above the place must be loaded first. */
export function scrollBack(table: TableInstance, { top, lastRow }: Pick<ListPlace, 'top' | 'lastRow'>) {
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
