/** Reads the value at a path such as "address.city" or "items[0].name"; undefined where a step is missing. */
export function valueAt(record: unknown, path: string): unknown {
  const names = path.includes('[') ? path.replace(/\[(\w+)\]/g, '.$1').replace(/^\./, '') : path
  let value = record
  for (const name of names.split('.')) value = (value as Record<string, unknown> | null | undefined)?.[name]
  return value
}

/** Sets the value at a dotted path. Changes the record in place. */
export function setAt(record: Record<string, unknown>, path: string, value: unknown) {
  const names = path.split('.')
  const last = names.pop()!
  let level = record
  for (const name of names) {
    level[name] ??= {}
    level = level[name] as Record<string, unknown>
  }
  level[last] = value
}
