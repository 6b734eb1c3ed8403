/** The last save of each record that is in progress. */
const saves = new Map<string, Promise<unknown>>()

/** Runs the saves of a record one after another, because a preview may open again before its last save has ended. */
export function saveInTurn<T>(record: string, save: () => Promise<T>): Promise<T> {
  const result = (saves.get(record) ?? Promise.resolve()).then(save, save)
  const end = () => {
    if (saves.get(record) === result) saves.delete(record)
  }
  saves.set(record, result)
  result.then(end, end)
  return result
}

/** Resolves when the record is no longer being saved. Undefined if it is not. */
export const saveInProgress = (record: string) => saves.get(record)
