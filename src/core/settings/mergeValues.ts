import { isEqual } from '../../lib/equal.ts'

/**
 * Combines two versions of a list, or of an object with lists, that were both changed since `base`. Items are compared
 * by their ids.
 */
export function mergeValues(base: unknown, mine: unknown, theirs: unknown): unknown {
  if (isEqual(mine ?? null, base ?? null)) return theirs
  if (Array.isArray(mine) && Array.isArray(theirs)) {
    const [before, here, there] = [byId(base), byId(mine), byId(theirs)]
    const kept = [...here].flatMap(([id, item]) => {
      if (there.has(id)) return [mergeValues(before.get(id), item, there.get(id))]
      const isRemoved = before.has(id) && isEqual(before.get(id), item)
      return isRemoved ? [] : [item]
    })
    const added = [...there].flatMap(([id, item]) => (before.has(id) || here.has(id) ? [] : [item]))
    return [...kept, ...added]
  }
  if (isRecord(mine) && isRecord(theirs)) {
    const known = isRecord(base) ? base : {}
    const merged = Object.entries(mine).map(([key, value]) => [
      key,
      key in theirs ? mergeValues(known[key], value, theirs[key]) : value,
    ])
    return { ...theirs, ...Object.fromEntries(merged) }
  }
  return mine
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
/** Some items have their id in another field: `i` is that of a widget's position. Items without an id have fixed places. */
const idOf = (item: unknown, index: number) =>
  String(isRecord(item) ? (item.id ?? item.i ?? item.reportId ?? item.optionId ?? index) : item)
const byId = (list: unknown) =>
  new Map((Array.isArray(list) ? list : []).map((item: unknown, index) => [idOf(item, index), item]))
