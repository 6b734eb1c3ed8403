/** Reads a list from the browser's storage. Another version may have stored something else under the same name. */
export function storedList<T>(storage: Storage, name: string): T[] | undefined {
  try {
    const stored: unknown = JSON.parse(storage.getItem(name) ?? '')
    if (Array.isArray(stored)) return stored
  } catch {}
  return undefined
}

/** Stores a list that the program can do without. If the browser's storage is full, the earlier list stays. */
export function storeList(storage: Storage, name: string, list: readonly unknown[]) {
  try {
    storage.setItem(name, JSON.stringify(list))
  } catch {}
}
