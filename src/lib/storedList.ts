/** Reads a list from the browser's storage. Another version may have stored something else under the same name. */
export function storedList<T>(storage: Storage, name: string): T[] | undefined {
  try {
    const stored: unknown = JSON.parse(storage.getItem(name) ?? '')
    if (Array.isArray(stored)) return stored
  } catch {}
  return undefined
}
