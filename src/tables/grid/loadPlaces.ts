import type { Places, TableInstance } from './types.ts'

/** `every` alone would skip rows that are not loaded, because they are holes in the array. */
export const isLoaded = ({ rows }: TableInstance, [first, last]: Places) =>
  Array.from(rows.slice(first, last + 1)).every((row) => row && !row.original.skeleton)

/** Resolves as soon as the rows are those of the present filters and search. */
export const whenAnswered = (table: TableInstance) =>
  new Promise<void>((resolve) => {
    if (!table.pending) return resolve()
    const stop = table.subscribe(() => {
      if (table.pending) return
      stop()
      resolve()
    })
  })

/**
 * Loads the rows at these places. Each page of a group can add more rows in between, so the places are read again after
 * each load; undefined stops. Returns whether all rows are loaded.
 */
export async function loadPlaces(table: TableInstance, placesOf: () => Places | undefined) {
  for (let places = placesOf(); places; places = placesOf()) {
    if (isLoaded(table, places)) return true
    const drawn = new Promise<void>((resolve) => {
      const stop = table.subscribe(() => {
        stop()
        resolve()
      })
    })
    if (!(await table.loadRows(...places))) return false
    await drawn
  }
  return false
}
