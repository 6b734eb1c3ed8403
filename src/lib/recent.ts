/** A cache with a limited number of entries. It drops the least recently used one. */
export function recent<Value>(most: number) {
  const entries = new Map<string, Value>()
  const set = (key: string, value: Value) => {
    entries.delete(key)
    entries.set(key, value)
    if (entries.size > most) entries.delete(entries.keys().next().value!)
    return value
  }
  return {
    get(key: string) {
      const value = entries.get(key)
      return value === undefined ? undefined : set(key, value)
    },
    set,
    find: (isWanted: (value: Value) => boolean) => [...entries.values()].findLast(isWanted),
    clear: () => entries.clear(),
    removeIf(isUnwanted: (value: Value) => boolean) {
      for (const [key, value] of entries) if (isUnwanted(value)) entries.delete(key)
    },
  }
}
