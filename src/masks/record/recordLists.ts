import { isEqual } from '../../lib/equal.ts'
import type { FormValues } from './values.ts'

type List = readonly FormValues[]

/**
 * Returns the new and changed entries of a list and the keys of the removed ones, or undefined if nothing has changed.
 * Unchanged entries are not sent, because a colleague may have changed them.
 */
export function listChanges(now: List | null | undefined, stored: List | null | undefined, key = 'id') {
  const [list, before] = [now ?? [], stored ?? []]
  const changed = list.filter((entry) => !has(before, entry))
  const removed = before.map((entry) => entry[key]).filter((known) => !list.some((entry) => entry[key] === known))
  return changed.length || removed.length ? { changed, removed } : undefined
}

/**
 * Merges a list that the user and the server have both changed since `before`. Entries changed by the user stay as they
 * are; all others come from the server, including their ids. `isContested` means that both have changed the same entry.
 */
export function mergeLists(mine: List, theirs: List, before: List) {
  const byId = (list: List, id: unknown) => (id === undefined ? undefined : list.find((entry) => entry.id === id))
  const touched = mine.filter((entry) => !has(before, entry))
  // New entries have no id yet, so they are compared by their content.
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

/**
 * Replaces the new list entries of a sent record by those that the server has stored, which have ids. Entries that the
 * user has changed since then stay new, and the stored ones count as removed.
 */
export const withStoredEntries = (values: FormValues, sent: FormValues, stored: FormValues): FormValues =>
  Object.fromEntries(
    Object.entries(values).map(([name, list]) => {
      const [before, now] = [sent[name], stored[name]]
      const areLists = isRecordList(list) && isRecordList(before) && isRecordList(now)
      return [name, areLists ? list.map((entry) => storedEntry(entry, before, now)) : list]
    }),
  )

function storedEntry(entry: FormValues, sent: List, stored: List) {
  const index = sent.findIndex((other) => isEqual(other, entry))
  if (index < 0 || !isNewEntry(entry)) return entry
  // A company and its contact have similar entries, so the one at the same place comes first.
  const candidates = [...stored.slice(index), ...stored].filter(({ id }) => !sent.some((known) => known.id === id))
  return candidates.find((other) => isStoredFrom(entry, other)) ?? entry
}

/** Prefix of the ids of new entries in lists that need ids before they are saved. */
export const NEW_ENTRY = 'NEW_'
export const isNewEntry = ({ id }: FormValues) => id === undefined || String(id).startsWith(NEW_ENTRY)

/**
 * Whether an entry contains the sent values. The server adds others, also to linked records, and does not return all of
 * them.
 */
function isStoredFrom(sent: FormValues, stored: FormValues) {
  const idOrValue = (value: FormValues[string]) => (value && typeof value === 'object' ? value.id : value)
  const names = Object.keys(sent).filter((name) => name !== 'id' && idOrValue(sent[name]))
  const isSame = (name: string) => String(idOrValue(sent[name])) === String(idOrValue(stored[name]))
  return names.some(isSame) && names.every((name) => isSame(name) || stored[name] == null)
}

const has = (list: List, entry: FormValues) => list.some((other) => isEqual(other, entry))

/** Whether a value is a list of records, not of texts or numbers. */
export const isRecordList = (value: unknown): value is List =>
  Array.isArray(value) && value.every((entry) => entry && typeof entry === 'object')
