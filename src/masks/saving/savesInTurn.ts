/** The key of records that are edited in a preview. */
export const placeOf = (entity: string, ids: readonly unknown[]) => `${entity} ${ids.join()}`

/** The last save of each place that is in progress. */
const saves = new Map<string, Promise<unknown>>()

/** Runs the saves of a record one after another, because a preview may open again before its last save has ended. */
export function saveInTurn<T>(place: string, save: () => Promise<T>): Promise<T> {
  const result = (saves.get(place) ?? Promise.resolve()).then(save, save)
  const end = () => {
    if (saves.get(place) === result) saves.delete(place)
  }
  saves.set(place, result)
  result.then(end, end)
  return result
}

/** Resolves when the records are no longer being saved. Undefined if they are not. */
export const saveInProgress = (place: string) => saves.get(place)
