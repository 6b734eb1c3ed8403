import { isEqual } from '../../lib/equal.ts'
import type { FormValues } from './values.ts'

type List = readonly FormValues[]

/**
 * What a save has to say of a list: the entries that are new or changed, and the keys of those that are gone. Nothing
 * when all is as it was. The others stay at home: a colleague may have changed them since they were loaded.
 */
export function listChanges(now: List | null | undefined, stored: List | null | undefined, key = 'id') {
  const [list, before] = [now ?? [], stored ?? []]
  const changed = list.filter((entry) => !has(before, entry))
  const removed = before.map((entry) => entry[key]).filter((known) => !list.some((entry) => entry[key] === known))
  return changed.length || removed.length ? { changed, removed } : undefined
}

/**
 * A list that was changed on both sides since `before`: entries that somebody has touched here stay as he left them,
 * all others are the server's, ids included. `isContested` when both have changed the same entry.
 */
export function mergeLists(mine: List, theirs: List, before: List) {
  const byId = (list: List, id: unknown) => (id === undefined ? undefined : list.find((entry) => entry.id === id))
  const touched = mine.filter((entry) => !has(before, entry))
  // New entries have no id yet: one of those that a record begins with is known by all that it says.
  const isIn = (list: List, entry: FormValues) => (entry.id === undefined ? has(list, entry) : !!byId(list, entry.id))
  const isRemoved = (entry: FormValues) => isIn(before, entry) && !isIn(mine, entry)
  const list = [
    ...theirs.filter((entry) => !isRemoved(entry)).map((entry) => byId(touched, entry.id) ?? entry),
    ...touched.filter(({ id }) => !byId(theirs, id)),
  ]
  const isContested = touched.some(({ id }) => {
    const now = byId(theirs, id)
    return now && !isEqual(now, byId(before, id)) && !isEqual(now, byId(mine, id))
  })
  return { list, isContested }
}

const has = (list: List, entry: FormValues) => list.some((other) => isEqual(other, entry))

/** Whether these are records that can be told apart, and not a list of texts or numbers. */
export const isRecordList = (value: unknown): value is List =>
  Array.isArray(value) && value.every((entry) => entry && typeof entry === 'object')
